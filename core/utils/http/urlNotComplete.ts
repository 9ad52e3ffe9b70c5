/** Whether an address was made with a value missing. */
export function urlNotComplete(url: string | undefined): boolean {
  if (!url) return false;
  const traces = ['/null/', '/undefined/', '/[object'];
  return traces.some((trace) => url.includes(trace)) || (url.includes('/{') && url.includes('}'));
}

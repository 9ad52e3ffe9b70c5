export type PhoneKind = 'android' | 'ios';

/** Which phone the page was opened on, told by its address; none in a plain desktop browser. */
export function phoneKind(search: string): PhoneKind | undefined {
  const kind = new URLSearchParams(search).get('phone');
  return kind === 'android' || kind === 'ios' ? kind : undefined;
}

export const kind = phoneKind(globalThis.location?.search ?? '');
export const isAndroid = kind === 'android';
export const isIOS = kind === 'ios';

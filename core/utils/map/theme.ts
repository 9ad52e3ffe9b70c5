/** The theme whose style sheet was loaded last. */
export function isDarkTheme(): boolean {
  const sheets = [...document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet]')].map(({ href }) => href);
  const themes = sheets.filter((href) => /(dark|light)[^/]*$/.test(href));
  return !/light[^/]*$/.test(themes.at(-1) ?? '');
}

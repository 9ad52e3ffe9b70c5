/** The colours of the app. The names also stand in the addresses of the style sheets. */
export const Theme = { DARK: 'dark', LIGHT: 'light' } as const;

export type ThemeName = (typeof Theme)[keyof typeof Theme];

export function isTheme(name: unknown): name is ThemeName {
  return Object.values<unknown>(Theme).includes(name);
}

/** The title in the bar. `main` is shown as it stands, `secondary` is a translation key. */
export const HeaderTitle: { main: string; secondary?: string } = { main: '', secondary: undefined };

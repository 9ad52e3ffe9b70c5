export type PhoneKind = 'android' | 'ios';

const asked = new URLSearchParams(globalThis.location?.search).get('phone');

/** Which phone the page was opened on, told by its address; none in a plain desktop browser. */
export const kind: PhoneKind | undefined = asked === 'android' || asked === 'ios' ? asked : undefined;
export const isAndroid = kind === 'android';
export const isIOS = kind === 'ios';

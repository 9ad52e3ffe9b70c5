/**
 * The position reaches the phone's plugin as one of these strings.
 */
export const ToastPosition = { TOP: 'top', BOTTOM: 'bottom', CENTER: 'center' } as const;

export type ToastPosition = (typeof ToastPosition)[keyof typeof ToastPosition];

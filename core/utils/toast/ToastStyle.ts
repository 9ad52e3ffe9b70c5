/** How the phone draws a toast. */
export interface ToastStyling {
  opacity: number;
  backgroundColor: string;
  textColor: string;
  textSize: number;
  cornerRadius?: number;
  horizontalPadding?: number;
  verticalPadding?: number;
}

const look = (backgroundColor: string): Readonly<ToastStyling> => ({
  opacity: 1,
  backgroundColor,
  textColor: '#FFFFFF',
  textSize: 18,
});

export const ToastStyle = {
  ASSERTIVE: look('#CB403D'),
  ENERGIZED: look('#E89720'),
  CALM: look('#3F8FCA'),
  BALANCED: look('#3DCB6B'),
} as const;

/** Only Android draws a toast from these. */
export const ANDROID_SHAPE = { cornerRadius: 50, horizontalPadding: 35, verticalPadding: 0 };

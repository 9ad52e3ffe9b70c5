/**
 * Names the features whose last use can be recorded; UsageRecorder ignores others.
 */
export const UsedFeature = {
  ALARM: 'ALARM',
  ALARM_PHONE: 'ALARM_PHONE',
  ALARM_BUTTON: 'ALARM_BUTTON',
  GEO_FENCES: 'GEO_FENCES',
  FILES: 'FILES',
  TOUR_SPEEDOMETER: 'TOUR_SPEEDOMETER',
} as const;

export type FeatureName = keyof typeof UsedFeature;

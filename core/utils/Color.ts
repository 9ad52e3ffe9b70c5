/** The colour names of badges and notices; each is also a style class. */
export const Color = {
  POSITIVE: 'positive',
  CALM: 'calm',
  BALANCED: 'balanced',
  ENERGIZED: 'energized',
  ASSERTIVE: 'assertive',
  ROYAL: 'royal',
} as const;

export type ColorName = (typeof Color)[keyof typeof Color];

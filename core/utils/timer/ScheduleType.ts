/** The groups of countdowns. */
export const ScheduleType = {
  AGENDA: 'AGENDA',
  AGENDA_DETAILS: 'AGENDA_DETAILS',
  NOTIFICATION: 'NOTIFICATION',
  NOTIFICATION_DETAILS: 'NOTIFICATION_DETAILS',
  NATIVE_TIMER: 'NATIVE_TIMER',
  ZONE: 'ZONE',
} as const;

/**
 * Has the same name as the constant, so one import serves for both the values and their type.
 */
export type ScheduleType = (typeof ScheduleType)[keyof typeof ScheduleType];

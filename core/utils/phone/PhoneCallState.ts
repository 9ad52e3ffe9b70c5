/**
 * Gives the three call states in lower case, the form `PhoneCallStatePlugin` reports.
 */
export const PhoneCallState = { IDLE: 'idle', OFFHOOK: 'offhook', RINGING: 'ringing' } as const;

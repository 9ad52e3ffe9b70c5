/** What the server says in the envelope of its replies. */
export const HTTPResponseCode = {
  BASE: { OK: 100, WARNING: 200, ERROR: 300 },
  ERROR: {
    UNDER_MAINTENANCE: 'UNDER_MAINTENANCE',
    SESSION_EXPIRED: 'SESSION_EXPIRED',
    INTERNAL_ERROR: 'INTERNAL_ERROR',
    REQUESTED_NOT_FOUND: 'REQUESTED_NOT_FOUND',
    NOT_ALLOWED: 'NOT_ALLOWED',
  },
} as const;

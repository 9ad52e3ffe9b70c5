/** Above the jobs that can be done where the guard is. */
export const JOB_HEADINGS = {
  cases: 'CACHED_FORMS',
  availablePrefix: 'AVAILABLE_JOBS',
  soonAvailablePrefix: 'SOON_AVAILABLE_JOBS',
} as const;

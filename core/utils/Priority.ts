/** Priorities of requests and of the entries of the header bar. */
export const Priority = {
  VERY_HIGH: 50,
  HIGH: 40,
  MEDIUM: 30,
  LOW: 20,
  VERY_LOW: 10,
  LOWEST: 0,
} as const;

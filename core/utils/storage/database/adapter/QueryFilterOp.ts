export const QueryFilterOp = {
  IN: '$in',
  NOT_IN: '$ni',
  NOT: '$n',
  GTE: '$gte',
  LTE: '$lte',
  LIKE: '$like',
} as const;

export type QueryFilterOp = (typeof QueryFilterOp)[keyof typeof QueryFilterOp];

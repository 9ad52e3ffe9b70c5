/** How far a case, a case job, an absence, an application or a swap request is. */
export const Status = {
  STARTED: 'started',
  NOT_STARTED: 'not_started',
  FINISHED: 'finished',
  PROPOSED: 'proposed',
  PENDING: 'pending',
  PAUSED: 'paused',
  REJECTED: 'rejected',
  DELETED: 'deleted',
  APPROVED: 'approved',
  WAITING_FOR_APPROVAL: 'waiting_for_approval',
} as const;

export type StatusValue = (typeof Status)[keyof typeof Status];

/** A window as the server sends it. Times are in ms from the reply. */
export interface OccurrenceRecord {
  /** Negative when it is open. A record without it is none. */
  startDiff?: number | null;
  endDiff?: number;
  amount?: number;
  dueCaseFrameId?: number;
  notificationDiff?: number | null;
  notification_id?: number;
  /** How often the task has been done in it. */
  actualAmount?: number | null;
  /** In the list of reminders. */
  task_id?: number;
}

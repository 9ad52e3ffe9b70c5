interface BreakRecord {
  start: string;
  /** Null while it goes on. */
  end?: string | null;
}

/** The time that runs, as the server sends it; without `since` none does. */
export interface RunningTimeRecord {
  id?: number;
  since?: string;
  breaks?: BreakRecord[] | null;
}

/** The latest times. */
export interface TimeTrackList {
  result: TimeTrackRecord[];
}

/** An entry of the server's list of times. */
export interface TimeTrackRecord {
  id: number;
  /** `end` is null while it runs. */
  track: { start: string; end?: string | null };
  breaks?: BreakRecord[] | null;
  shiftCases?: ({ id: number; name?: string } | null)[] | null;
}

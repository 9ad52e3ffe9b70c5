import type { ClockedTime } from 'server/company/clockedTimes';
import type { Call } from 'server/http/Call';

const LONGEST_LIST = 25;

/**
 * One clock of one user. It follows what he did, also when a phone tells it twice: each press leads to a state, and a
 * press that finds the state reached changes nothing.
 */
export class Clock<T extends ClockedTime> {
  private readonly own: T[];

  constructor(
    private readonly call: Call,
    private readonly all: T[],
    private readonly fields: Omit<T, 'id' | 'start' | 'end' | 'breaks'>,
  ) {
    const names = Object.keys(fields) as (keyof typeof fields)[];
    this.own = all.filter((one) => names.every((name) => one[name] === fields[name]));
  }

  get running(): T | undefined {
    return this.own.find(({ end }) => !end);
  }

  runningRecord() {
    const { running } = this;
    return running ? { id: running.id, since: running.start, breaks: running.breaks } : null;
  }

  /** The latest times, each with the shifts that were worked in it. */
  list() {
    const { company, user } = this.call;
    const shifts = company.shiftCases.filter(({ userIds }) => userIds.includes(user.id));
    const newest = [...this.own].sort((a, b) => b.start.localeCompare(a.start)).slice(0, LONGEST_LIST);
    const result = newest.map(({ id, start, end, breaks }) => {
      const worked = shifts.filter((shift) => shift.start < (end ?? this.call.time) && shift.end > start);
      const shiftCases = worked.map((shift) => ({
        id: shift.id,
        name: company.shifts.find((one) => one.id === shift.shiftId)?.name,
      }));
      return { id, track: { start, end }, breaks, shiftCases };
    });
    return { result };
  }

  start(): { createId: number } {
    if (this.running) return { createId: this.running.id };
    const id = this.call.company.createId();
    const time = { ...this.fields, id, start: this.call.time, end: null, breaks: [] } as unknown as T;
    this.all.push(time);
    this.own.push(time);
    return { createId: id };
  }

  stop(): { createId: number | null } {
    this.endBreak();
    if (this.running) this.running.end = this.call.time;
    return { createId: this.own.at(-1)?.id ?? null };
  }

  startBreak(): null {
    const { running } = this;
    if (running?.breaks.every(({ end }) => end)) running.breaks.push({ start: this.call.time, end: null });
    return null;
  }

  endBreak(): null {
    const open = this.running?.breaks.find(({ end }) => !end);
    if (open) open.end = this.call.time;
    return null;
  }
}

import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import type { User } from 'core/module/user/User';

/** What the user works now, else what he works next: several shifts may begin together. */
export function nextShiftCases(cases: readonly ShiftCase[] | undefined, user: Pick<User, 'id'>): ShiftCase[] {
  const own = (cases ?? []).filter((one) => one.end.stamp! > Date.now() && one.isAssignedTo(user));
  const startable = own.filter(({ canBeStarted }) => canBeStarted);
  return startable.length ? startable : own.filter(({ start }) => start.stamp === own[0].start.stamp);
}

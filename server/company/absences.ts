import type { Calendar } from 'server/company/Calendar';

export interface AbsenceType {
  id: number;
  name: string;
  paid: boolean;
  active: boolean;
  requiresApproval: boolean;
  color: string;
  category: { name: 'ILLNESS' | 'VACATION' | 'OTHER' };
}

export interface Absence {
  id: number;
  userId: number;
  absenceTypeId: number;
  start: string;
  end: string;
  wholeDay: boolean;
  durationDays: number;
  notes: string;
  status: 'WAITING_FOR_APPROVAL' | 'APPROVED' | 'REJECTED';
  created: string;
  approverId?: number;
  approved_at?: string;
}

export function absenceTypes(): AbsenceType[] {
  const type = (id: number, name: string, category: AbsenceType['category']['name'], color: string): AbsenceType => ({
    id,
    name,
    paid: category !== 'OTHER',
    active: true,
    requiresApproval: category !== 'ILLNESS',
    color,
    category: { name: category },
  });
  return [
    type(251, 'Urlaub', 'VACATION', '#2e7d32'),
    type(252, 'Krankheit', 'ILLNESS', '#c62828'),
    type(253, 'Unbezahlter Urlaub', 'OTHER', '#6a1b9a'),
  ];
}

export function absences(calendar: Calendar): Absence[] {
  return [
    {
      id: 2501,
      userId: 101,
      absenceTypeId: 251,
      start: calendar.at(20, 0),
      end: calendar.at(24, 0),
      wholeDay: true,
      durationDays: 5,
      notes: 'Familienbesuch',
      status: 'APPROVED',
      created: calendar.at(-30, 10),
      approverId: 102,
      approved_at: calendar.at(-28, 9),
    },
    {
      id: 2502,
      userId: 103,
      absenceTypeId: 252,
      start: calendar.at(-12, 0),
      end: calendar.at(-11, 0),
      wholeDay: true,
      durationDays: 2,
      notes: '',
      status: 'APPROVED',
      created: calendar.at(-12, 5, 30),
    },
  ];
}

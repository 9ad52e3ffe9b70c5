import type { Calendar } from 'server/company/Calendar';
import { sites } from 'server/company/zones';

/** A key that somebody has taken, and until when. */
export interface KeyCase {
  id: number;
  keyId: number;
  userId: number;
  taken: string;
  /** Of the office. */
  notes?: string;
  returned?: string;
  /** When it went to somebody outside of the company. */
  receiver?: { name: string; notes?: string; signature: string };
  /** Where it was taken. */
  position?: Record<string, unknown>;
}

export interface Key {
  id: number;
  zoneId: number;
  type: 'key' | 'keyring';
  /** Of the ring that it hangs on. */
  ringId?: number;
  name: string;
  keyNumber: string;
  description: string;
  /** The id of its tag. */
  identifier?: string;
  /** It may be given to somebody outside of the company. */
  deliverable_to_everyone: boolean;
}

const key = (id: number, zoneId: number, keyNumber: string, name: string, more: Partial<Key> = {}): Key => ({
  id,
  zoneId,
  type: 'key',
  name,
  keyNumber,
  description: '',
  deliverable_to_everyone: false,
  ...more,
});

export function keys(): Key[] {
  return [
    key(801, sites.warehouse, 'HL-R1', 'Nachtbund', { type: 'keyring', identifier: '04E80101' }),
    key(802, sites.warehouse, 'HL-2', 'Haupttor', { ringId: 801 }),
    key(803, sites.warehouse, 'HL-7', 'Gefahrstofflager', { ringId: 801 }),
    key(804, sites.warehouse, 'HL-12', 'Brandmeldezentrale', {
      identifier: '04E80104',
      deliverable_to_everyone: true,
      description: 'Für die Feuerwehr',
    }),
    key(811, sites.transshipment, 'HL-31', 'Kühlhalle', { identifier: '04E80111' }),
    key(821, sites.headOffice, 'WH-1', 'Haupteingang', { identifier: '04E80121', deliverable_to_everyone: true }),
    key(822, sites.headOffice, 'WH-4', 'Serverraum'),
    key(831, sites.residentialPark, 'WH-20', 'Tiefgarage', { identifier: '04E80131' }),
  ];
}

export function keyCases(calendar: Calendar): KeyCase[] {
  const taken = calendar.at(-1, 17, 20);
  return [{ id: 851, keyId: 822, userId: 102, taken, notes: 'Bleibt bis Freitag beim Techniker.' }];
}

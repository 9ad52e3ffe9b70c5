import { sites } from 'server/company/zones';

export interface Key {
  id: number;
  type: 'key' | 'keyring';
  zoneId: number;
  name: string;
  keyNumber: string;
  description: string;
  /** The tag on it; empty without one. */
  identifier: string;
  deliverable_to_everyone: boolean;
  /** The ring on which it hangs. */
  keyringId?: number;
  /** Who has it, and since when. */
  holder?: { userId: number; date: string; notes?: string };
}

function key(id: number, zoneId: number, keyNumber: string, name: string, more: Partial<Key> = {}): Key {
  return {
    id,
    type: 'key',
    zoneId,
    name,
    keyNumber,
    description: '',
    identifier: '',
    deliverable_to_everyone: false,
    ...more,
  };
}

export function keys(): Key[] {
  return [
    key(901, sites.warehouse, '12', 'Haupttor', { identifier: '04E20001' }),
    key(902, sites.warehouse, '7', 'Gefahrstofflager', { identifier: '04E20002' }),
    key(903, sites.headOffice, 'GHS 1', 'Schlüsselbund Verwaltung', { type: 'keyring', identifier: '04E20003' }),
    key(904, sites.headOffice, 'GHS 1a', 'Haupteingang', { keyringId: 903 }),
    key(905, sites.headOffice, 'GHS 1b', 'Serverraum', { keyringId: 903 }),
    key(906, sites.residentialPark, '31', 'Tiefgarage', { deliverable_to_everyone: true }),
  ];
}

import { sites } from 'server/company/zones';

interface Job {
  id: number;
  zoneId: number;
  /** Set for a job that is done at a checkpoint. */
  checkpointId?: number;
  name: string;
  description: string;
  always_required: boolean;
}

export function jobs(): Job[] {
  return [
    {
      id: 401,
      zoneId: sites.warehouse,
      checkpointId: 1102,
      name: 'Feuerlöscher prüfen',
      description: 'Löscher links und rechts der Tür',
      always_required: false,
    },
    {
      id: 402,
      zoneId: sites.warehouse,
      checkpointId: 1101,
      name: 'Tor verriegeln',
      description: 'Ab 20 Uhr; Riegel unten und oben',
      always_required: true,
    },
    {
      id: 403,
      zoneId: sites.transshipment,
      name: 'Kühltemperatur ablesen',
      description: 'Soll: 2 bis 5 Grad. Abweichung sofort melden.',
      always_required: false,
    },
    {
      id: 404,
      zoneId: sites.headOffice,
      name: 'Alarmanlage scharf schalten',
      description: 'Erst wenn das Haus leer ist',
      always_required: false,
    },
  ];
}

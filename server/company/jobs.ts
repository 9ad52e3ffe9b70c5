/*
 * Lists what is to be done at the sites besides walking tours. A job may be tied to a checkpoint,
 * ask for a form or come round on a schedule, and each of these is optional. Shifts and job cases
 * refer to the jobs by id, so an id must not change alone: 402 is part of both shifts at the
 * warehouse.
 */
import type { Schedule } from 'server/company/Schedule';
import { sites } from 'server/company/zones';

export interface Job {
  id: number;
  zoneId: number;
  /** Set for a job that is done at a checkpoint. */
  checkpointId?: number;
  name: string;
  description: string;
  always_required: boolean;
  /**
   * Has to be the id of an entry in forms(); here 403 uses 702 and 405 uses 701.
   */
  formId?: number;
  /**
   * Job 406 opens every 60 minutes for 50 and wants two executions, which leaves 10 minutes closed
   * before the next window.
   */
  schedule?: Schedule;
}

export function jobs(): Job[] {
  // Where a checkpoint is set, its zone and the job's have to agree: 1101 and 1102 both lie in the
  // warehouse.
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
      formId: 702,
      schedule: { everyMinutes: 120, openMinutes: 90, amount: 1 },
    },
    {
      id: 404,
      zoneId: sites.headOffice,
      name: 'Alarmanlage scharf schalten',
      description: 'Erst wenn das Haus leer ist',
      always_required: false,
    },
    {
      id: 405,
      zoneId: sites.warehouse,
      name: 'Mängel melden',
      description: 'Auch kleine: sie werden nachts größer',
      always_required: false,
      formId: 701,
    },
    {
      id: 406,
      zoneId: sites.warehouse,
      name: 'Außenlicht prüfen',
      description: 'Zwei Runden in jedem Zeitfenster',
      always_required: false,
      schedule: { everyMinutes: 60, openMinutes: 50, amount: 2 },
    },
    {
      id: 407,
      zoneId: sites.residentialPark,
      name: 'Treppenhaus abschließen',
      description: 'Haus A, B und C',
      always_required: false,
      schedule: { everyMinutes: 1440, openMinutes: 240, amount: 1 },
    },
  ];
}

/*
 * Supplies the kinds of incident a guard can report and two incidents already reported. An
 * incident points to its kind by occurrenceTypeId, and the kind says by formId whether a form goes
 * with it. The kinds are the same on every call, while the incidents are dated relative to the
 * calendar passed in.
 */
import type { Calendar } from 'server/company/Calendar';
import type { FormCase } from 'server/company/jobCases';
import type { Upload } from 'server/http/Upload';
import { translated, type Translations } from 'server/company/languages';
import { sites } from 'server/company/zones';

interface IncidentType {
  id: number;
  name: string;
  description: string;
  translated_name: Translations;
  translated_description: Translations;
  /** To be filled in with each incident of this type. */
  formId?: number;
}

interface Incident {
  id: number;
  zoneId: number;
  userId: number;
  occurrenceTypeId: number;
  amount: number;
  notes: string;
  created: string;
  scannableId?: number;
  tourId?: number;
  tourpointId?: number;
  position?: object;
  formCase?: FormCase;
  files: Upload[];
}

/**
 * The names have to come in the order of translated(), German first, because names[0] also becomes
 * the plain name. The description gets four texts too, so that it has an entry for each language.
 */
function type(id: number, ...names: string[]): IncidentType {
  return {
    id,
    name: names[0],
    description: '',
    translated_name: translated(...names),
    translated_description: translated('', '', '', ''),
  };
}

/**
 * Only 604 has a form, added after the spread.
 */
export function incidentTypes(): IncidentType[] {
  return [
    type(601, 'Offene Tür', 'Open door', 'Porte ouverte', 'Otwarte drzwi'),
    type(602, 'Unbefugte Person', 'Unauthorised person', 'Personne non autorisée', 'Osoba nieuprawniona'),
    type(603, 'Technische Störung', 'Technical fault', 'Panne technique', 'Usterka techniczna'),
    { ...type(604, 'Sachbeschädigung', 'Damage to property', 'Dégradation', 'Uszkodzenie mienia'), formId: 701 },
  ];
}

/**
 * Neither incident has a formCase, as their types 601 and 603 ask for no form.
 */
export function incidents(calendar: Calendar): Incident[] {
  return [
    {
      id: 6901,
      zoneId: sites.warehouse,
      userId: 103,
      occurrenceTypeId: 601,
      amount: 1,
      notes: 'Seitentür zur Rampe 3 stand offen. Verschlossen, niemand angetroffen.',
      created: calendar.at(-1, 23, 40),
      scannableId: 1103,
      files: [],
    },
    {
      id: 6902,
      zoneId: sites.headOffice,
      userId: 104,
      occurrenceTypeId: 603,
      amount: 2,
      notes: 'Zwei Leuchten im Treppenhaus ausgefallen.',
      created: calendar.at(-3, 19, 5),
      files: [],
    },
  ];
}

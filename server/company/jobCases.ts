/*
 * Supplies executions of jobs, here three defect reports for job 405, two done and one still open.
 * Each carries a filled-in form whose fields point by fieldId to those of form 701 in forms.
 * report() builds such a form, with answers() for its choices, and has to follow that form's
 * fields and options by hand.
 */
import type { Calendar } from 'server/company/Calendar';
import { sites } from 'server/company/zones';
import type { Upload } from 'server/http/Upload';

interface Answer {
  id: string;
  type: 'simple' | 'textOption';
  value?: string;
  checked?: boolean;
}

/** What was entered in one field. */
export interface FieldCase {
  id: number;
  /**
   * Id of the field in the form, whereas id belongs to this one entry.
   */
  fieldId: number;
  value?: string | number;
  /** Of a choice. */
  options?: Answer[];
  photo?: Pick<Upload, 'type' | 'content'>;
}

export interface FormCase {
  id: number;
  formId: number;
  fields: FieldCase[];
}

/** One execution of a job. */
export interface JobCase {
  id: number;
  jobId: number;
  userId: number;
  zoneId: number;
  checkpointId?: number;
  tourId?: number;
  tourpointId?: number;
  status: 'open' | 'done' | 'undone';
  created: string;
  /** Of a job with a form. */
  formCase?: FormCase;
  /** The one whose entries were taken as a template. */
  copiedFrom?: number;
  reason?: string;
  notes?: string;
  position?: object;
}

/**
 * An image as text, so it fits into the value of a field. The SVG stands in the URL unescaped,
 * which works as long as it has no # in it: that would start a fragment and cut the image off.
 */
const SIGNATURE =
  'data:image/svg+xml;utf8,<svg xmlns="http://www.w3.org/2000/svg" width="350" height="180">' +
  '<path d="M40 110q40-90 60-10t50-20 60 10 90-40" fill="none" stroke="black" stroke-width="3"/></svg>';

/**
 * chosen counts from 0 while the ids count from 1: with chosen 1 for field 7015, the answer 7015-2
 * is checked. One answer at most is checked, and never the free text.
 */
const answers = (field: number, chosen: number, ...values: string[]): Answer[] => [
  ...values.map((value, index): Answer => {
    return { id: `${field}-${index + 1}`, type: 'simple', value, checked: index === chosen };
  }),
  { id: `${field}-text`, type: 'textOption', checked: false },
];

/** A report of form 701. */
function report(id: number, day: string, kind: number, text: string, lamps?: number): FormCase {
  // Gives each entry an id of its own: report 4951 gets 49510 to 49519. Ten fields use up the
  // range, so an eleventh would run into report 4952.
  const field = (fieldId: number, entry: Partial<FieldCase>) => ({ id: id * 10 + fieldId - 7011, fieldId, ...entry });
  return {
    id,
    formId: 701,
    fields: [
      field(7011, {}),
      field(7012, { value: day }),
      field(7013, { value: '22:40' }),
      field(7014, {}),
      field(7015, { options: answers(7015, kind, 'Beleuchtung', 'Tür oder Tor', 'Brandschutz') }),
      field(7016, { options: answers(7016, 1, 'Abgesperrt', 'Schild aufgestellt', 'Haustechnik verständigt') }),
      field(7017, { value: text }),
      field(7018, { value: lamps }),
      field(7019, {}),
      field(7020, { value: SIGNATURE }),
    ],
  };
}

export function jobCases(calendar: Calendar): JobCase[] {
  // Keeps the first ten characters, so it needs calendar.at to return a text that begins with the
  // date.
  const day = (days: number) => calendar.at(days, 12).slice(0, 10);
  const defects = { jobId: 405, zoneId: sites.warehouse };
  return [
    {
      id: 4901,
      ...defects,
      userId: 103,
      status: 'done',
      created: calendar.at(-2, 22, 45),
      formCase: report(4951, day(-2), 0, 'Halle 3, Gang 7: drei Leuchten flackern', 3),
    },
    {
      id: 4902,
      ...defects,
      userId: 101,
      status: 'done',
      created: calendar.at(-1, 23, 5),
      formCase: report(4952, day(-1), 1, 'Tor 2 schließt nicht ganz, Spalt unten rechts'),
    },
    {
      id: 4903,
      ...defects,
      userId: 103,
      status: 'open',
      created: calendar.ago(50),
      formCase: report(4953, day(0), 2, 'Feuerlöscher am Treppenhaus B: Plombe fehlt'),
    },
  ];
}

/**
 * Defines the forms that jobs and incident types point to, each an ordered list of typed fields.
 * field() fills in what an entry leaves out, and choices() makes the options of lists and
 * checkboxes. The ids are repeated elsewhere: the reports in jobCases answer form 701 field by
 * field, so both have to change together.
 */
interface Option {
  id: string;
  /** "textOption" takes the user's own words. */
  type: 'simple' | 'textOption';
  value?: string;
}

export interface FormField {
  id: number;
  type: 'Date' | 'Image' | 'Label' | 'Number' | 'Signature' | 'String' | 'Time' | 'Checkbox' | 'List';
  name: string;
  description: string;
  required: boolean;
  options?: Option[];
}

export interface Form {
  id: number;
  name: string;
  description: string;
  allow_case_takeover: boolean;
  allow_case_image_takeover: boolean;
  formFields: FormField[];
}

/**
 * Takes only description, required and options from the last argument. Without options the spread
 * adds nothing, so the key is absent and not undefined.
 */
const field = (
  id: number,
  type: FormField['type'],
  name: string,
  { description = '', required = false, options }: Partial<FormField> = {},
): FormField => ({ id, type, name, description, required, ...(options && { options }) });

/**
 * Ids follow the position: three values for field 7015 give 7015-1 to 7015-3, then 7015-text. A
 * value put in between renumbers those after it, and answers() in jobCases has to count the same
 * way.
 */
const choices = (id: number, ...values: string[]): Option[] => [
  ...values.map((value, index): Option => ({ id: `${id}-${index + 1}`, type: 'simple', value })),
  { id: `${id}-text`, type: 'textOption' },
];

export function forms(): Form[] {
  return [
    {
      id: 701,
      name: 'Mängelbericht',
      description: 'Für alles, was repariert werden muss',
      allow_case_takeover: true,
      allow_case_image_takeover: true,
      formFields: [
        field(7011, 'Label', 'Wo und wann'),
        field(7012, 'Date', 'Festgestellt am', { required: true }),
        field(7013, 'Time', 'Uhrzeit'),
        field(7014, 'Label', 'Was ist defekt?'),
        field(7015, 'List', 'Art des Mangels', {
          required: true,
          options: choices(7015, 'Beleuchtung', 'Tür oder Tor', 'Brandschutz'),
        }),
        field(7016, 'Checkbox', 'Sofort erledigt', {
          options: choices(7016, 'Abgesperrt', 'Schild aufgestellt', 'Haustechnik verständigt'),
        }),
        field(7017, 'String', 'Beschreibung', { required: true, description: 'So, dass der Handwerker es findet' }),
        field(7018, 'Number', 'Betroffene Leuchten'),
        field(7019, 'Image', 'Foto'),
        field(7020, 'Signature', 'Unterschrift', { required: true }),
      ],
    },
    {
      id: 702,
      name: 'Kühltemperatur',
      description: '',
      allow_case_takeover: false,
      allow_case_image_takeover: false,
      formFields: [
        field(7021, 'Number', 'Halle links, in Grad', { required: true }),
        field(7022, 'Number', 'Halle rechts, in Grad', { required: true }),
        field(7023, 'String', 'Bemerkung'),
      ],
    },
  ];
}

export type FieldType =
  | 'Date'
  | 'Time'
  | 'Label'
  | 'Image'
  | 'Number'
  | 'Signature'
  | 'String'
  | /* one choice */ 'List'
  | /* several */ 'Checkbox';

export interface FormField {
  id: number;
  type: FieldType;
  name: string;
  description: string;
  required: boolean;
  options?: { id: string; type: 'simple' | 'textOption'; value?: string }[];
}

export interface Form {
  id: number;
  name: string;
  description: string;
  allow_case_takeover: boolean;
  allow_case_image_takeover: boolean;
  formFields: FormField[];
}

function field(id: number, type: FieldType, name: string, required = false, choices?: string[]): FormField {
  const options = choices?.map((value, index) => ({ id: `${id}-${index + 1}`, type: 'simple' as const, value }));
  return { id, type, name, description: '', required, ...(options && { options }) };
}

export const formIds = { extinguisher: 501, damage: 502 };

export function forms(): Form[] {
  return [
    {
      id: formIds.extinguisher,
      name: 'Prüfung Feuerlöscher',
      description: 'Einmal im Monat je Löscher',
      allow_case_takeover: true,
      allow_case_image_takeover: false,
      formFields: [
        field(5011, 'Label', 'Sichtprüfung am Aufhängeort'),
        field(5012, 'List', 'Zustand', true, ['In Ordnung', 'Plombe fehlt', 'Druck zu niedrig']),
        field(5013, 'Number', 'Druck in bar', true),
        field(5014, 'Date', 'Nächste Wartung laut Plakette'),
        field(5015, 'Image', 'Foto der Plakette'),
        field(5016, 'Signature', 'Unterschrift', true),
      ],
    },
    {
      id: formIds.damage,
      name: 'Schadensaufnahme',
      description: '',
      allow_case_takeover: false,
      allow_case_image_takeover: false,
      formFields: [
        field(5021, 'String', 'Was ist beschädigt?', true),
        field(5022, 'Time', 'Bemerkt um'),
        field(5023, 'Checkbox', 'Verständigt', false, ['Polizei', 'Feuerwehr', 'Hausverwaltung']),
        field(5024, 'Image', 'Foto'),
      ],
    },
  ];
}

export interface FormOptionRecord {
  id?: string;
  /** "simple" for a fixed answer; any other is one in the user's own words. */
  type?: string;
  value?: string;
}

export interface FormFieldRecord {
  id: number;
  /** "Date", "Image", "Label", "Number", "Signature", "String", "Time", "Checkbox" or "List". */
  type: string;
  name?: string;
  description?: string;
  required?: boolean;
  options?: FormOptionRecord[] | null;
}

/** A form as the server sends it. */
export interface FormRecord {
  id: number;
  name?: string;
  description?: string;
  allow_case_takeover?: boolean;
  allow_case_image_takeover?: boolean;
  formFields?: FormFieldRecord[] | null;
}

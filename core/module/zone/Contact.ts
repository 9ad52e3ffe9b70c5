/** Whom to call about a site. */
export interface Contact {
  firstName?: string;
  lastName?: string;
  positionTitle?: string;
  phone1?: string;
  phone2?: string;
  mobile?: string;
  email?: string;
  contact_note?: string;
  assignment_note?: string;
}

/** The hook on which open screens load their absences anew: the office has changed one. */
export const ABSENCES_UPDATE = 'absences-update';

/** `reqId` is the column `req_id`. */
export function columnName(field: string): string {
  return field.replace(/[A-Z]/g, (letter, position: number) => (position ? '_' : '') + letter.toLowerCase());
}

/** A file that came with a request. */
export interface Upload {
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

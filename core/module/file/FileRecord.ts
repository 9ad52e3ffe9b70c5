/** A file as the server lists it. */
export interface FileRecord {
  id?: number;
  name?: string;
  file_name?: string;
  /** In bytes. */
  file_size?: number;
  description?: string;
  /** A link into another storage. */
  awsUrl?: string;
}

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

/** A file of a case, a job or an absence: its name is called otherwise. */
export interface AttachmentRecord extends FileRecord {
  filename?: string;
  /** Where it lies, outside of the server. */
  url?: string;
}

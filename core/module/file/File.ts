import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

const TYPES: Readonly<Record<string, readonly string[]>> = {
  word: ['doc', 'docx', 'rtf', 'odt'],
  excel: ['xls', 'xlsx', 'csv', 'ods'],
  powerpoint: ['ppt', 'pptx', 'odp'],
  'doc-text': ['txt', 'md'],
  image: ['png', 'jpg', 'jpeg', 'gif'],
  archive: ['zip', 'rar', '7z', 'tar', 'apk'],
  audio: ['mp3', 'wav', 'ogg'],
  video: ['mp4', 'wma', 'mkv', 'avi'],
};

export interface DownloadProgress {
  /** "45.3"; the number 0 before the first report. */
  progress: string | number;
  size: number;
}

/** A document or picture of the server, and what is known of its copy on the phone. */
export class File extends Model {
  id?: number;
  name?: string;
  /** Part of the name of its copy: only letters, digits and points. */
  file_name?: string;
  /** "word", "image" and the like, else the ending of the name. */
  type?: string;
  /** A link into another storage, in place of the server's own route. */
  awsUrl?: string;
  /** In bytes. */
  file_size?: number;
  description?: string;
  /** The phone has a whole copy. */
  inCache = false;
  /** Of the latest download since the start of the app: percent and bytes. */
  download?: DownloadProgress;
  storedFile?: { nativeURL?: string; metaData?: { size: number } };

  constructor(parameters?: Partial<File>, serialized?: boolean) {
    super(SerializerMapping.File);
    this.construct(parameters, serialized);
  }

  /** A photo that is still on its way to the server. */
  get isUploading(): boolean {
    return this.id === undefined && !this.awsUrl;
  }

  protected override setup(): void {
    if (!this.file_name) return;
    this.file_name = this.file_name.replace(/[^a-zA-Z0-9.]/g, '_');
    const ending = /\.([^.]*)$/.exec(this.file_name)?.[1].toLowerCase() ?? '';
    this.type = Object.keys(TYPES).find((type) => TYPES[type].includes(ending)) ?? ending;
  }

  protected override onReload(): void {
    this.download = undefined; // It ended with the app.
  }
}

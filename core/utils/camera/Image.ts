import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One picture, from wherever it comes. */
export class Image extends Model {
  /** Of the local file. */
  path?: string;
  /** The picture itself, as a data address. */
  base64?: string;
  /** Where the server keeps it. */
  aws?: string;
  awsThumbnail?: string;

  constructor(parameters?: Partial<Image>, serialized?: boolean) {
    super(SerializerMapping.Image);
    this.construct(parameters, serialized);
  }
}

/** The address under which the picture can be shown. */
export function addressOf(image: Image): string | undefined {
  return image.path || image.base64 || image.aws;
}

import { Model } from 'core/utils/model/Model';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Sounds belong to the installed package; an update of the scripts never changes them. */
const FOLDER = 'assets/audio/';
const ANDROID_PACKAGE = 'file:///android_asset/www/';

export class Sound extends Model {
  /** Of the file, without its ending. */
  name = '';
  /** For the page's own player. */
  path = '';
  /** For the phone's player. */
  nativePath = '';
  loopIntervalInMs?: number;

  constructor(parameters?: Pick<Sound, 'name' | 'loopIntervalInMs'>, serialized?: boolean) {
    super(SerializerMapping.Sound);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    const file = `${FOLDER}${this.name}.mp3`;
    this.path = `./${file}`;
    this.nativePath = service(Platform).isAndroid ? ANDROID_PACKAGE + file : this.path;
  }
}

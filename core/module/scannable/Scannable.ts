import { Model } from 'core/utils/model/Model';

/** Base of everything that a guard can scan. */
export abstract class Scannable extends Model {
  /** Not set for what is known only by its scan. */
  id?: number;
  /** What the scanner reads: the id of a tag, the address or serial number of a beacon. */
  classifier?: string;
  name?: string;
  description?: string;
}

import { Model } from 'core/utils/model/Model';

/** An entry of the select dialog. */
export abstract class Choice extends Model {
  /** A text, or a translation key. */
  name?: string;
  description?: string;
  /** A short note below the entry, and the name of an icon before it. */
  highlight?: string;
  highlightIcon?: string;
  /** What the entry stands for: a zone, a user, an option of a form. */
  ref?: unknown;
}

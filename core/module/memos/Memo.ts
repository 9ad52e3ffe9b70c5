import type { Comment } from 'core/module/comments/Comment';
import type { File } from 'core/module/file/File';
import * as _ from 'core/utils/_';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What the office tells its guards. Whoever changes it makes a new version, which is to be read again. */
export class Memo extends Model {
  id?: number;
  versionId?: number;
  title?: string;
  /** HTML from outside. */
  message?: string;
  author?: string;
  requiresConfirmation = false;
  /** To whom it goes, as texts. */
  parents: string[] = [];
  /** Days, "DD.MM.YYYY". */
  relevant: { from?: string; to?: string } = { from: undefined, to: undefined };
  /**
   * When it was published, as text, when this user has opened and confirmed this version, and how many of the arrived
   * comments he has seen by that.
   */
  activity: { published?: string; opened?: string; confirmed?: string; seenComments?: number } = {
    published: undefined,
    opened: undefined,
    confirmed: undefined,
    seenComments: undefined,
  };
  commentsAllowed = true;
  /** Nothing before somebody has opened them. */
  comments?: Comment[];
  /** How many have come since the user last looked, as far as the server knows. */
  arrivedComments = 0;
  files?: File[];

  constructor(parameters?: Partial<Memo>, serialized?: boolean) {
    super(SerializerMapping.Memo);
    this.construct(parameters, serialized);
  }

  get needsConfirmation(): boolean {
    return this.requiresConfirmation && !this.activity.confirmed;
  }

  /** The user still has something to do with it. */
  get isRelevant(): boolean {
    return !this.activity.opened || this.needsConfirmation;
  }

  get newComments(): number {
    return Math.max(0, this.arrivedComments - (this.activity.seenComments ?? 0));
  }

  /** With all answers; nothing while they are not known. */
  get commentCount(): number | undefined {
    return this.comments?.reduce((count, { replies }) => count + 1 + (replies?.length ?? 0), 0);
  }

  markAsOpened(): void {
    this.activity.opened = _.isoDate();
    this.activity.seenComments = this.arrivedComments;
  }

  markAsConfirmed(): void {
    this.activity.confirmed ??= _.isoDate();
  }
}

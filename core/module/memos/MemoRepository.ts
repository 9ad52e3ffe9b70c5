/*
 * Holds one page of memos together with the total over all pages, as a model that can be stored
 * and restored.
 */
import type { Memo } from 'core/module/memos/Memo';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One page of memos, the newest first. */
export class MemoRepository extends Model {
  /** On all pages. */
  amount = 0;
  memos: Memo[] = [];

  constructor(parameters?: Partial<MemoRepository>, serialized?: boolean) {
    super(SerializerMapping.MemoRepository);
    this.construct(parameters, serialized);
  }

  /**
   * Counts on this page alone: 5 at most when it holds five of six.
   */
  countRelevant(): number {
    return this.memos.filter(({ isRelevant }) => isRelevant).length;
  }
}

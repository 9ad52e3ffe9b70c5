import { Injectable, inject } from '@angular/core';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { service } from 'core/utils/service';
import { UserListStorage } from 'core/utils/storage/UserListStorage';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

/** A tag that was held to the phone. */
export interface UnknownTag {
  tagId: string;
  /** In ms since 1970. */
  readAt: number;
  userId: number;
}

class UnknownTagStorage extends UserListStorage<UnknownTag> {
  constructor(userId: number) {
    super('unknown_tags', userId);
  }
}

/**
 * Tags about which the server has to be asked. Each is on the phone from the moment it was read until its scan is in the
 * queue or refused: so it counts also when the app dies or the session ends before there is an answer.
 */
@Injectable({ providedIn: 'root' })
export class UnknownTags {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly keys = inject(KeyDAO);

  keep(tagId: string): UnknownTag {
    const tag = { tagId, readAt: Date.now(), userId: service(CURRENT_USER).getCurrent()!.id };
    new UnknownTagStorage(tag.userId).add(tag);
    return tag;
  }

  forget({ readAt, userId }: UnknownTag): void {
    const storage = new UnknownTagStorage(userId);
    storage.set(storage.entries().filter((tag) => tag.readAt !== readAt));
  }

  /** As a scan that tells no more than the tag and its time. */
  async queue(tag: UnknownTag): Promise<void> {
    await this.checkpoints.scan(new Tag({ classifier: tag.tagId }), tag.readAt);
    this.forget(tag);
  }

  /** For a user who is back: what his last session has left. */
  async queueLeftOvers(): Promise<void> {
    const user = service(CURRENT_USER).getCurrent();
    for (const tag of user ? new UnknownTagStorage(user.id).entries() : []) {
      if (this.keys.findKeyByTagId(tag.tagId)) this.forget(tag);
      else await this.queue(tag);
    }
  }
}

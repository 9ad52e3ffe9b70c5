import { Injectable, inject } from '@angular/core';
import type { Comment } from 'core/module/comments/Comment';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Time } from 'core/utils/time/Time';

type Key = string | undefined;
type Texts = Map<string, string>;
/** What is written about a comment: an answer to it, or a new text for it. */
type Kind = 'answer' | 'text';

class CommentDraftStorage extends DraftStorage<{ texts: [string, string][] }> {
  constructor(userId: number) {
    super('comments', userId);
  }

  load(): Texts {
    return new Map(this.read()?.texts);
  }

  save(all: Texts): void {
    const texts = [...all].filter(([, text]) => text.trim());
    if (texts.length) this.store({ texts });
    else this.unset();
  }
}

/**
 * The comments that are being written, by what they answer. They outlive their form, which a scan or a tap on another tab
 * closes, and wait for their user when the app or his session ends.
 */
@Injectable({ providedIn: 'root' })
export class CommentDrafts {
  private readonly time = inject(Time);
  private readonly users = inject(UserDAO);
  private texts: Texts = new Map();
  private userId?: number;
  private isSaved = true;

  constructor() {
    const hooks = inject(HookService);
    const { APP_PAUSED, BEFORE_LOGOUT, RESET_APP } = hooks.HOOK;
    // The time that would store what was typed stands still while the app is not in front.
    for (const hook of [APP_PAUSED, BEFORE_LOGOUT]) hooks.register(hook, () => this.save());
    hooks.register(RESET_APP, () => this.forget());
  }

  has(key: Key): boolean {
    return this.own().has(String(key));
  }

  get(key: Key): string {
    return this.own().get(String(key)) ?? '';
  }

  set(key: Key, text: string): void {
    this.own().set(String(key), text);
    this.isSaved = false;
    this.time.waitForLast('comment drafts', () => this.save());
  }

  /** The form closes at once. What is sent stays stored until the queue has it. */
  async delete(key: Key, request?: Promise<void>): Promise<void> {
    if (this.own().delete(String(key))) this.isSaved = false;
    await request;
    this.save();
  }

  begin(kind: Kind, { route }: CommentThread, { id, $s }: Comment, text = ''): void {
    this.set(nameOf(kind, route, id ?? $s.h), text);
  }

  /** The key of what is being written about a comment. */
  find(kind: Kind, { route }: CommentThread, { id, $s }: Comment): Key {
    // Its own id may have come while the answer was written.
    return [id, $s.h].map((comment) => nameOf(kind, route, comment)).find((key) => this.has(key));
  }

  private own(): Texts {
    const id = this.users.getCurrent()?.id;
    if (id !== undefined && id !== this.userId) {
      this.userId = id;
      this.texts = new CommentDraftStorage(id).load();
    }
    return this.texts;
  }

  private save(): void {
    if (this.isSaved || this.userId === undefined) return;
    this.isSaved = true;
    new CommentDraftStorage(this.userId).save(this.texts);
  }

  private forget(): void {
    this.texts = new Map();
    this.userId = undefined;
    this.isSaved = true;
  }
}

function nameOf(kind: Kind, route: string, comment: string | number | undefined): string {
  return `${kind} ${route} ${comment}`;
}

import { Injectable, inject } from '@angular/core';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Time } from 'core/utils/time/Time';

type Key = string | number | undefined;
type Texts = Map<string, string>;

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

  delete(key: Key): void {
    if (this.own().delete(String(key))) this.isSaved = false;
    this.save();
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

import { Injectable, inject } from '@angular/core';
import type { Comment } from 'core/module/comments/Comment';
import { HookService } from 'core/utils/HookService';

interface News {
  comment: Comment;
  /** Where it stands, unless it is about the case itself. */
  job?: { id: number };
}

/** The latest comment in each case, until the user has seen it. */
@Injectable({ providedIn: 'root' })
export class CaseNews {
  private readonly comments = new Map<number, News>();

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.comments.clear());
  }

  of(caseId: number | undefined): News | undefined {
    return caseId === undefined ? undefined : this.comments.get(caseId);
  }

  add(caseId: number, news: News): void {
    this.comments.set(caseId, news);
  }

  /** The user has these comments before his eyes, and their answers. */
  forget(caseId: number | undefined, seen: readonly Comment[] = []): void {
    const news = this.of(caseId);
    const isNews = ({ id, replies }: Comment): boolean => id === news?.comment.id || !!replies?.some(isNews);
    if (news && seen.some(isNews)) this.comments.delete(caseId!);
  }
}

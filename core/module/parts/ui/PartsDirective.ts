import { Directive, DoCheck, Input } from '@angular/core';
import { addIcons } from 'ionicons';
import { attach, attachOutline, chatbubbles, chatbubblesOutline, time, timeOutline } from 'ionicons/icons';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import type { PartOwner, PartsDAO } from 'core/module/parts/PartsDAO';
import type { Tab } from 'core/utils/tabs/TabBar';

addIcons({ attach, attachOutline, chatbubbles, chatbubblesOutline, time, timeOutline });

/** Base of the components that show a record with tabs for what belongs to it. */
@Directive()
export abstract class PartsDirective<T extends PartOwner> implements DoCheck {
  /** From then on the component follows it by itself. */
  @Input({ required: true }) entry!: T;
  readonly comments: Tab = { title: 'COMMENTS', icon: 'chatbubbles-outline', opensAt: 'end' };
  readonly changes: Tab = { title: 'CHANGES', icon: 'time-outline' };
  thread!: CommentThread;
  protected abstract readonly dao: Pick<PartsDAO<T>, 'current' | 'threadOf'>;

  /** The one that is shown. */
  abstract tab: Tab;

  ngDoCheck(): void {
    this.entry = this.dao.current(this.entry);
    if (this.thread?.owner !== this.entry) this.thread = this.dao.threadOf(this.entry);
    this.comments.badge = this.entry.comments?.length || undefined;
  }
}

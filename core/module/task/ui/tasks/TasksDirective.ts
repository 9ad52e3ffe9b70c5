import { AfterViewInit, Component, ElementRef, Input, OnDestroy, inject } from '@angular/core';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskDirective } from 'core/module/task/ui/tasks/task/TaskDirective';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const SCROLL_AFTER_MS = 500;

/** The tasks of a bucket, in the order in which they matter: `<tasks [bucket]="zone.tours" [opt]="options" />`. */
@Component({
  selector: 'tasks',
  imports: [TaskDirective, TranslatePipe],
  templateUrl: './TasksDirective.html',
  styleUrl: './TasksDirective.scss',
})
export class TasksDirective implements AfterViewInit, OnDestroy {
  @Input({ required: true }) bucket!: TaskBucket;
  @Input({ required: true }) opt!: TaskListOptions;
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private timer?: ReturnType<typeof setTimeout>;

  ngAfterViewInit(): void {
    if (!this.opt.markedTaskId) return;
    const scroll = () =>
      this.element.querySelector('.future .marked')?.scrollIntoView({ behavior: 'smooth', block: 'center' });
    this.timer = setTimeout(scroll, SCROLL_AFTER_MS);
  }

  ngOnDestroy(): void {
    clearTimeout(this.timer);
  }
}

import { TestBed } from '@angular/core/testing';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskDirective } from 'core/module/task/ui/tasks/task/TaskDirective';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { testStorage } from 'core/utils/storage/testing/storage';

it('A task that was only begun does not read as completed', () => {
  registerIcons();
  TestBed.configureTestingModule({ providers: testStorage() });
  const job = new Job({ id: 1, name: 'Report defects' });
  const bucket = new TaskBucket({ tasks: [job] });
  const looksDone = () => {
    const card = TestBed.createComponent(TaskDirective);
    Object.assign(card.componentInstance, { task: job, type: 'always', bucket, opt: {} });
    card.detectChanges();
    return [card.componentInstance.mark, /Completed at/.test((card.nativeElement as HTMLElement).textContent)];
  };
  job.setToDone(); // as its start counts
  bucket.cases = [new JobCase({ task: new Job({ id: 1 }) })];
  expect(looksDone()).toEqual([undefined, false]);
  bucket.cases = [];
  expect(looksDone()).toEqual(['done', true]);
  job.setToNotDone();
  expect(looksDone()).toEqual(['warning', true]);
});

import { TestBed } from '@angular/core/testing';
import { Job } from 'core/module/task/job/Job';
import { JobCase } from 'core/module/task/job/JobCase';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskDirective } from 'core/module/task/ui/tasks/task/TaskDirective';
import { User } from 'core/module/user/User';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { testStorage } from 'core/utils/storage/testing/storage';

it('A task that its user has only begun does not read as completed', () => {
  registerIcons();
  TestBed.configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
  const job = new Job({ id: 1, name: 'Report defects' });
  const bucket = new TaskBucket({ tasks: [job] });
  const looksDone = () => {
    const card = TestBed.createComponent(TaskDirective);
    Object.assign(card.componentInstance, { task: job, type: 'always', bucket, opt: {} });
    card.detectChanges();
    return [card.componentInstance.mark, /Completed at/.test((card.nativeElement as HTMLElement).textContent)];
  };
  job.setToDone(); // as its start counts
  const begun = (userId: number) => new JobCase({ task: new Job({ id: 1 }), user: new User({ id: userId }) });
  bucket.cases = [begun(7)];
  expect(looksDone()).toEqual([undefined, false]);
  bucket.cases = [begun(8)];
  expect(looksDone()).toEqual(['done', true]);
  job.setToNotDone();
  expect(looksDone()).toEqual(['warning', true]);
});

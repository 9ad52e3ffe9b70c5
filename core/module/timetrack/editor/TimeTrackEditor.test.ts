import { TestBed } from '@angular/core/testing';
import { TimeTrackEditor } from 'core/module/timetrack/editor/TimeTrackEditor';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { registerIcons } from 'core/utils/bootstrap/icons';

registerIcons();

it('A tap that was meant for the button before starts nothing when the clock has changed by itself', async () => {
  vi.useFakeTimers();
  const start = vi.fn(() => Promise.resolve({ isStored: () => true }));
  const editor = TestBed.createComponent(TimeTrackEditor);
  const tap = async () => {
    editor.detectChanges();
    (editor.nativeElement as HTMLElement).querySelector<HTMLElement>('ion-button:last-of-type')!.click();
    await vi.advanceTimersByTimeAsync(100);
    return start.mock.calls.length;
  };
  editor.componentRef.setInput('clock', { start });
  editor.componentRef.setInput('offline', true);
  editor.componentRef.setInput('timeTrack', new WorkTimeTrack());
  editor.detectChanges();
  editor.componentRef.setInput('timeTrack', null);
  editor.detectChanges();
  await vi.advanceTimersByTimeAsync(500);
  expect(await tap()).toBe(0);
  await vi.advanceTimersByTimeAsync(100);
  expect(await tap()).toBe(1);
  vi.useRealTimers();
});

/*
 * Checks that TimeTrackEditor ignores a tap for 700 ms after its buttons may have changed, be it
 * through a new time track or through the user's own action. Fake timers let each test tap once
 * within that rest and once after it.
 */
import { TestBed } from '@angular/core/testing';
import { TimeTrackEditor } from 'core/module/timetrack/editor/TimeTrackEditor';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { registerIcons } from 'core/utils/bootstrap/icons';

registerIcons();

describe('A tap that was meant for the button before', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  function open(timeTrack: WorkTimeTrack | null, clock: object) {
    const editor = TestBed.createComponent(TimeTrackEditor);
    const set = (name: string, value: unknown) => {
      editor.componentRef.setInput(name, value);
      editor.detectChanges();
    };
    // Lets 100 ms pass after the click, since run waits 50 ms before it calls the clock.
    const tap = async () => {
      editor.detectChanges();
      (editor.nativeElement as HTMLElement).querySelector<HTMLElement>('ion-button:last-of-type')!.click();
      await vi.advanceTimersByTimeAsync(100);
    };
    editor.componentRef.setInput('clock', clock);
    // This way run calls the clock directly, without the locker and its canceller.
    editor.componentRef.setInput('offline', true);
    set('timeTrack', timeTrack);
    return { set, tap };
  }

  it('starts nothing when the clock has changed by itself', async () => {
    const start = vi.fn(() => Promise.resolve({ isStored: () => true }));
    const { set, tap } = open(new WorkTimeTrack(), { start });
    // The rest begins here: the tap at 500 ms is ignored, the one at 700 ms counts.
    set('timeTrack', null);
    await vi.advanceTimersByTimeAsync(500);
    await tap();
    expect(start).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(100);
    await tap();
    expect(start).toHaveBeenCalledOnce();
  });

  it('does nothing after his own action either, though a pause brings no other clock', async () => {
    const track = new WorkTimeTrack();
    track.pause();
    const done: string[] = [];
    const act = (name: 'pause' | 'resume') => () => {
      done.push(name);
      track[name]();
      return Promise.resolve({ isStored: () => true });
    };
    const { tap } = open(track, { resume: act('resume'), stop: () => Promise.resolve(done.push('stop')) });
    // The action comes 50 ms after the tap, so the rest lasts until 750 ms: the tap at 600 ms is
    // lost, and the one at 800 ms stops the clock.
    await tap();
    await vi.advanceTimersByTimeAsync(500);
    await tap();
    expect(done).toEqual(['resume']);
    await vi.advanceTimersByTimeAsync(100);
    await tap();
    expect(done).toEqual(['resume', 'stop']);
  });
});

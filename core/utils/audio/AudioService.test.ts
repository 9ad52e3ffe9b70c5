/*
 * Drives the real AudioService, with the volume and player classes beneath it, against a fake
 * Android phone; only the log is replaced. The phone's plugins are put on the window and answer
 * through fake timers, so a test moves the clock and then reads what was played, freed or set. The
 * user's volume starts at 20, and the tests that look at the volume after a stop expect exactly
 * that number in the end.
 */
import { TestBed } from '@angular/core/testing';
import { AudioService } from 'core/utils/audio/AudioService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';

/** An Android phone with a volume and a player. */
class Phone {
  volume = 20;
  played: { at: number; sound: string }[] = [];
  released = 0;
  /** How long it takes to set the volume. */
  delayMs = 0;
  /** So many calls about the volume are never answered. */
  ignoredCalls = 0;
  readonly start = Date.now();

  readonly volumeControl = {
    // Answers a fraction as text: 20 becomes "0.2", which VolumeControlPlugin turns back into 20.
    // An ignored call uses up one count and calls nobody back.
    getVolume: (success: (volume: string) => void) => {
      if (this.ignoredCalls > 0) this.ignoredCalls--;
      else setTimeout(() => success(String(this.volume / 100)), this.delayMs);
    },
    setVolume: (percent: number, success: () => void) => {
      if (this.ignoredCalls > 0) this.ignoredCalls--;
      else
        this.answerLater(() => {
          // The volume changes only when the delay is over, together with the answer. 0.5 gives 50
          // and 1 gives 100, while 2 stays 2.
          this.volume = percent <= 1 ? percent * 100 : percent;
          success();
        });
    },
  };

  readonly Media = this.makePlayer();

  private answerLater(answer: () => void): void {
    setTimeout(answer, this.delayMs);
  }

  private makePlayer() {
    // eslint-disable-next-line @typescript-eslint/no-this-alias -- the player is a class of its own
    const phone = this;
    // MediaPlugin creates a player with `new` for each loaded sound; all of them write to the one
    // phone.
    return class {
      constructor(
        private readonly path: string,
        private readonly ended: () => void,
      ) {}
      play(): void {
        phone.played.push({ at: Date.now() - phone.start, sound: this.path.replace(/.*\/(.*)\.mp3/, '$1') });
        setTimeout(this.ended, 500);
      }
      stop(): void {}
      release(): void {
        phone.released++;
      }
    };
  }
}

describe('The sounds', () => {
  const page = window as unknown as { cordova?: unknown; Media?: unknown };
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), file: { info: vi.fn(), quiet: vi.fn() } };
  let phone: Phone;
  let audio: AudioService;
  // The async form lets promises settle between timers, which the volume queue and the choice of
  // the adapter need.
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

  beforeEach(async () => {
    vi.clearAllMocks();
    vi.useFakeTimers();
    phone = new Phone();
    // The plugins must be in place first: the service begins to choose its adapter as soon as it
    // is created.
    page.cordova = { plugins: { VolumeControl: phone.volumeControl } };
    page.Media = phone.Media;
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: log }] });
    audio = TestBed.inject(AudioService);
    document.dispatchEvent(new Event('deviceready'));
    await pass(10);
    phone.played = [];
  });

  afterEach(() => {
    vi.useRealTimers();
    delete page.cordova;
    delete page.Media;
  });

  it('play once, and two at a time', async () => {
    void audio.play(audio.SOUNDS.BEEP);
    await pass(200);
    void audio.play(audio.SOUNDS.BEEP);
    await pass(400);
    expect(phone.played.map(({ sound }) => sound)).toEqual(['beep', 'beep']);
    // At 600 ms the first playback has ended (at 500), the second lasts until 700.
    expect(phone.released).toBe(1);
    await pass(200);
    expect(phone.released).toBe(2);
  });

  it('of an alarm repeat at held volume until they are stopped, then the volume is the old one', async () => {
    void audio.loop(audio.SOUNDS.ALARM, { keepAtMax: true, maxVolume: 80 });
    // The alarm's interval is 3000 ms, so it plays at 3000, 6000 and 9000.
    await pass(9100);
    expect(phone.played).toHaveLength(3);
    // Turned down by hand at 9100 ms; the next hold interval, at 10 000, sets 80 again.
    phone.volume = 10;
    await pass(2000);
    expect(phone.volume).toBe(80);
    audio.stop(audio.SOUNDS.BEEP);
    await pass(3000);
    expect(phone.played).toHaveLength(4);
    TestBed.inject(HookService).execute('RESET_APP');
    await pass(10_000);
    expect(phone.played).toHaveLength(4);
    expect(phone.volume).toBe(20);
  });

  it.each([
    [100, [30, 50, 65, 80, 100]],
    [60, [30, 50, 50, 50, 60]],
  ])('can rise step by step to %i %%', async (maxVolume, levels) => {
    void audio.loop(audio.SOUNDS.NOTIFICATION2, { increaseVolumeStepByStep: true, maxVolume });
    const heard: number[] = [];
    // Reads at 0.5, 6.5, 9.5, 16.5 and 20.5 s. The counter is 0 at the first tick, so levels 5, 8
    // and 15 come at 6, 9 and 16 s; the hold begins at 17 s and first sets the top at 19 s. With a
    // top of 60, the steps 65 and 80 are skipped and 50 stays.
    for (const ms of [500, 6000, 3000, 7000, 4000]) {
      await pass(ms);
      heard.push(phone.volume);
    }
    expect(heard).toEqual(levels);
  });

  it('never leave the phone at alarm volume, however quickly one loop follows the other', async () => {
    phone.delayMs = 300;
    for (let i = 0; i < 5; i++) {
      void audio.loop(audio.SOUNDS.ALARM, { keepAtMax: true });
      // The shifting waits let each change of loop meet the volume queue at another point of a
      // read or a set, which take 300 ms each.
      await pass(2100 + i * 170);
      void audio.loop(audio.SOUNDS.CONNECTION_LOST, { increaseVolumeStepByStep: true });
      await pass(i * 230);
      audio.stop();
    }
    await pass(10_000);
    expect(phone.volume).toBe(20);
  });

  it('give the old volume back also when the phone does not answer at first', async () => {
    void audio.loop(audio.SOUNDS.ALARM, { keepAtMax: true });
    await pass(5000);
    expect(phone.volume).toBe(100);
    // An unanswered call holds the queue for up to 3000 ms, so three of them outlast the first
    // check but not the second.
    phone.ignoredCalls = 3;
    audio.stop();
    await pass(5000);
    expect(phone.volume).toBe(100);
    await pass(10_000);
    expect(phone.volume).toBe(20);
  });

  it('of a running loop go on when the next one shall not override it', async () => {
    void audio.loop(audio.SOUNDS.ALARM);
    // The first call has registered its loop before it waits for anything, so this one already
    // finds it.
    void audio.loop(audio.SOUNDS.CONNECTION_LOST, { doNotOverride: true });
    await pass(6100);
    expect(phone.played.map(({ sound }) => sound)).toEqual(['alarm', 'alarm']);
    void audio.loop(audio.SOUNDS.CONNECTION_LOST);
    await pass(2100);
    expect(phone.played.slice(2).map(({ sound }) => sound)).toEqual(['connection_lost', 'connection_lost']);
  });

  it('of an alarm are loud also when the phone does not tell its volume', async () => {
    // The lost call is the one that reads the user's volume; the rise must go on without it.
    phone.ignoredCalls = 1;
    void audio.loop(audio.SOUNDS.ALARM, { increaseVolumeStepByStep: true });
    await pass(20_000);
    expect(phone.played).toHaveLength(6);
    expect(phone.volume).toBe(100);
  });
});

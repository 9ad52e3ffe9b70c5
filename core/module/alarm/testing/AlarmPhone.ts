/** A phone for lone workers, without a page: what it has done, and what the guard can do with it. */
export class AlarmPhone {
  readonly played: string[] = [];
  readonly called: string[] = [];
  /** Tells how many milliseconds are left while the key is held, and nothing when it was held for long enough. */
  sosKey?: (msLeft?: number) => void;
  volume = 20;
  isVolumeKnown = true;
  canCall = true;
  /** In the background, too. */
  isKeptRunning = false;

  /** For `pickUpPhone`. Its own timers are broken: the page's stand in. */
  facilities(): Record<string, unknown> {
    const play = (sound: string) => this.play(sound);
    return {
      'plugins.alarmButton': {
        listen: (ok: () => void) => ok(),
        setCallback: (report?: (msLeft?: number) => void) => (this.sosKey = report),
      },
      'cordova.plugins.backgroundMode': {
        setDefaults: () => undefined,
        enable: () => (this.isKeptRunning = true),
        disable: () => (this.isKeptRunning = false),
      },
      'plugins.CallNumber': {
        callNumber: (_ok: () => void, _err: () => void, number: string) => {
          if (!this.canCall) throw new Error('No call');
          this.call(number);
        },
      },
      'cordova.plugins.VolumeControl': {
        getVolume: (ok: (volume: number) => void, err: () => void) =>
          this.isVolumeKnown ? ok(this.volume / 100) : err(),
        setVolume: (percent: number, ok: () => void) => {
          this.volume = percent > 1 ? percent : percent * 100;
          ok();
        },
      },
      Media: class {
        constructor(
          private readonly path: string,
          private readonly ended: () => void,
        ) {}
        play(): void {
          play(this.path.replace(/.*\/(.*)\.mp3/, '$1'));
          setTimeout(this.ended, 500);
        }
        stop(): void {}
        release(): void {}
      },
    };
  }

  protected call(number: string): void {
    this.called.push(number);
  }

  protected play(sound: string): void {
    this.played.push(sound);
  }
}

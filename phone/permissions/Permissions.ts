/*
 * Holds the state of each permission in a record from the phone's memory and settles what the app
 * asks for. A request runs through askUser to showQuestion, unless the stored state already
 * decides it or automaticAnswer stands in for the user. The outcome goes back through set, so the
 * onChange listeners run before the app's own callback is told. A plain confirm takes the same way
 * to the question but stores nothing.
 */
import { tell, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { isAndroid, isIOS } from 'phone/bridge/platform';
import { ask } from 'phone/screen/ask';
import { coverApp } from 'phone/screen/front';

export type PermissionName = 'location' | 'bluetooth' | 'notifications' | 'calls' | 'storage' | 'motion' | 'overlay';
export type PermissionState = 'notAsked' | 'granted' | 'whileInUse' | 'deniedOnce' | 'deniedAlways';

const QUESTIONS: Record<PermissionName, string> = {
  location: 'use this device’s location',
  bluetooth: 'find and connect to nearby devices',
  notifications: 'send you notifications',
  calls: 'make and manage phone calls',
  storage: 'access photos and files on your device',
  motion: 'access your motion and fitness activity',
  overlay: 'display over other apps',
};

const NEW_PHONE: Record<PermissionName, PermissionState> = {
  location: 'notAsked',
  bluetooth: 'notAsked',
  notifications: 'notAsked',
  calls: 'notAsked',
  storage: 'notAsked',
  motion: 'notAsked',
  overlay: 'notAsked',
};

/** What the user allowed the app, kept like everything on the phone, and the system's question for it. */
export class Permissions {
  /**
   * The spread hands over a copy, because set writes into the record in place and would otherwise
   * change NEW_PHONE with it.
   */
  private readonly states = memory.record('permissions', { ...NEW_PHONE });
  private readonly listeners: (() => void)[] = [];
  /** Answers the open question. */
  private give?: (state: PermissionState) => void;
  private requestListener: Callback;
  /** Answers the system's questions by itself, for tests that are about something else. */
  automaticAnswer?: PermissionState;

  get(name: PermissionName): PermissionState {
    return this.states[name];
  }

  set(change: Partial<Record<PermissionName, PermissionState>>): void {
    Object.assign(this.states, change);
    for (const listener of this.listeners) listener();
  }

  grantAll(): void {
    // Takes the names from NEW_PHONE, so a permission added there is granted here as well.
    this.set(Object.fromEntries(Object.keys(NEW_PHONE).map((name) => [name, 'granted'])));
  }

  isGranted(name: PermissionName): boolean {
    return this.states[name] === 'granted' || this.states[name] === 'whileInUse';
  }

  /** What the user would tap on. */
  answer(state: PermissionState): void {
    // Only showQuestion sets give, and clears it afterwards, so an answer without an open dialog
    // throws instead of getting lost.
    if (!this.give) throw new Error('The phone asks for no permission');
    this.give(state);
  }

  onChange(listener: () => void): void {
    this.listeners.push(listener);
  }

  onRequestComplete(listener: Callback): void {
    this.requestListener = listener;
  }

  /** Asks the user where the system still does: an iPhone once, Android until the second refusal. */
  async request(name: PermissionName): Promise<PermissionState> {
    const before = this.states[name];
    if (before !== 'notAsked' && before !== 'deniedOnce') return before;
    const answer = await this.askUser(QUESTIONS[name], name === 'location');
    const isRefusal = answer === 'deniedOnce' || answer === 'deniedAlways';
    // Uses the state from before the question: on Android a first 'deniedOnce' is stored as it is,
    // and the next one finds before at 'deniedOnce' and becomes 'deniedAlways'. On iOS the first
    // refusal already does.
    this.set({ [name]: isRefusal && (isIOS || before === 'deniedOnce') ? 'deniedAlways' : answer });
    tell(this.requestListener, { [name]: this.states[name] });
    return this.states[name];
  }

  /** A question whose answer the system does not keep. */
  async confirm(question: string): Promise<boolean> {
    // Anything but 'granted' counts as no, including a 'whileInUse' passed to answer.
    return (await this.askUser(question)) === 'granted';
  }

  /** Android pauses the app meanwhile. */
  private async askUser(question: string, canBeWhileInUse = false): Promise<PermissionState> {
    const uncover = isAndroid ? coverApp(false) : undefined;
    try {
      // The await has to stay inside the try: without it the finally block would uncover the app
      // while the dialog is still open.
      return this.automaticAnswer ?? (await this.showQuestion(question, canBeWhileInUse));
    } finally {
      uncover?.();
    }
  }

  private async showQuestion(question: string, canBeWhileInUse: boolean): Promise<PermissionState> {
    const whileInUse: Record<string, PermissionState> = canBeWhileInUse ? { 'While using the app': 'whileInUse' } : {};
    const dialog = ask<PermissionState>({
      title: `Allow Quillmaren to ${question}?`,
      choices: { ...whileInUse, Allow: 'granted', 'Don’t allow': 'deniedOnce' },
    });
    // Lets answer settle the question from code. Whichever comes first, the tap or this promise,
    // wins the race, and the dialog is closed either way.
    const given = new Promise<PermissionState>((give) => (this.give = give));
    const answer = await Promise.race([dialog.answer, given]);
    dialog.close();
    this.give = undefined;
    return answer;
  }
}

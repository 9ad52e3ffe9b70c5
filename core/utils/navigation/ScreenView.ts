import { Subject } from 'rxjs';
import { Direction, ScreenState } from 'core/utils/navigation/ScreenState';

export type ScreenEventName = 'beforeEnter' | 'enter' | 'afterEnter' | 'beforeLeave' | 'leave' | 'afterLeave';

export interface ScreenEvent {
  name: ScreenEventName;
  direction: Direction;
  view: ScreenView;
}

/** The screen around a component: whoever is shown inside one takes it with `inject` to hear it come and go. */
export class ScreenView {
  readonly events = new Subject<ScreenEvent>();

  constructor(readonly state: ScreenState) {}
}

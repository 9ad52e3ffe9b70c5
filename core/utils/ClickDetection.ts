import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';

const LONGEST_TEXT = 100;

/** Tells of every touch, the sign that a lone worker is well, and logs what was clicked. */
@Injectable({ providedIn: 'root' })
export class ClickDetection {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly states = inject(StateService);

  init(): void {
    // On the way down, so that a button that keeps its click to itself counts too.
    const early = { capture: true, passive: true };
    const touched = () => this.hooks.execute(this.hooks.HOOK.SCREEN_TOUCHED);
    document.body.addEventListener('touchstart', touched, early);
    // The phone's keyboard lies outside the page, and a report may take longer than the time alarm.
    document.body.addEventListener('input', touched, early);
    document.body.addEventListener(
      'click',
      (event) => {
        touched();
        this.log.file.quiet('Click', this.describe(event));
      },
      early,
    );
  }

  private describe({ target, pageX, pageY }: MouseEvent): object {
    const element = target as HTMLElement;
    const percent = (position: number, size: number) => Math.round((position / size) * 100);
    // The administration shows the ids of identity cards, which log their owners in.
    const isSecret = this.states.isChildStateOf(State.ADMIN);
    return {
      text: isSecret ? undefined : (element.innerText ?? element.textContent ?? '').slice(0, LONGEST_TEXT),
      state: this.states.getState(),
      tag: element.tagName,
      attr: [...element.classList],
      area: `${percent(pageX, window.innerWidth)}x${percent(pageY, window.innerHeight)}`,
    };
  }
}

/** Start-up step. */
export function startClickDetection(): void {
  service(ClickDetection).init();
}

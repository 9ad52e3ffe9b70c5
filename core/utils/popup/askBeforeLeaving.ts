import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { HookService } from 'core/utils/HookService';
import { ScreenView } from 'core/utils/navigation/ScreenView';
import { StateService } from 'core/utils/navigation/StateService';
import { Popup } from 'core/utils/popup/Popup';

/**
 * Called while a screen with a way back of its own is built: as long as it is shown, the way back asks first. Where
 * nothing has been entered yet, `isChanged` spares the question. The result is the screen's own `mayLeave`, for whatever
 * else leads away from it.
 */
export function askBeforeLeaving(isChanged = () => true): () => Promise<boolean> {
  const hooks = inject(HookService);
  const popup = inject(Popup);
  const states = inject(StateService);
  let deregister: (() => void) | undefined;

  const mayLeave = async () => {
    if (!isChanged()) return true;
    return popup.leaveViewConfirm().then(
      () => true,
      () => false,
    );
  };
  const goBack = async () => {
    const fast = isChanged(); // the question has taken its time; two quick presses must not pass over the next screen
    if (await mayLeave()) void states.goBack({ fast });
  };
  inject(ScreenView)
    .events.pipe(takeUntilDestroyed())
    .subscribe(({ name }) => {
      if (name === 'beforeEnter') deregister = hooks.register(hooks.HOOK.BACK_BUTTON, goBack);
      if (name === 'beforeLeave') deregister?.();
    });
  return mayLeave;
}

import { inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { ScreenView } from 'core/utils/navigation/ScreenView';
import { ToastService } from 'core/utils/toast/ToastService';

/** For the constructor of a screen that waits for tags: it gets them only while it is shown. */
export function onTag(handle: (tagId: string) => unknown): void {
  const hooks = inject(HookService);
  const toasts = inject(ToastService);
  let deregister: (() => void) | undefined;
  const onScan = (tagId?: string) => {
    if (tagId?.trim()) void handle(tagId);
    else toasts.showShortToast('UNEXPECTED_ERROR');
  };
  inject(ScreenView).events.subscribe(({ name }) => {
    if (name !== 'beforeEnter' && name !== 'beforeLeave') return;
    deregister?.();
    deregister = name === 'beforeEnter' ? hooks.register(hooks.HOOK.NFC_SCAN, onScan) : undefined;
  });
}

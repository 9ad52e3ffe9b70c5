import * as _ from 'core/utils/_';

const GAP_MS = 100;

/** What a desktop browser shows in place of the phone's toasts. */
export function showPageToast(message: string, slotMs: number): void {
  if (!message) return;
  const toast = document.createElement('div');
  toast.className = 'fake-toast';
  toast.setAttribute('role', 'status');
  const text = document.createElement('span');
  text.style.whiteSpace = 'pre-line';
  text.textContent = _.stripOutHtml(message.replace(/<br\s*\/?>/gi, '\n'));
  toast.append(text);
  document.body.append(toast);
  setTimeout(() => toast.remove(), slotMs - GAP_MS);
}

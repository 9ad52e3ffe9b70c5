import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import { AssignKeyModal } from 'core/module/scannable/key/ui/AssignKeyModal';
import { TaskNotDoneForm } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneForm';
import type { ModalHandle } from 'core/utils/modal/ModalHandle';
import { PopupService } from 'core/utils/popup/PopupService';
import { SITE } from 'tests/randomShifts/acts';
import type { LogBook } from 'tests/randomShifts/LogBook';
import type { ShiftApp } from 'tests/randomShifts/ShiftApp';

type Choose = <T>(list: readonly T[]) => T;

const FIRE_BRIGADE = { name: 'Feuerwehr', signature: 'data:image/png;base64,AA==' };

/** What the app asks is decided at random. False when it asks nothing. */
export function answer(app: ShiftApp, book: LogBook, words: string, choose: Choose): boolean {
  const popup = app.get(PopupService).open.at(-1);
  const dialog = app.dialogs.open.at(-1);
  if (popup?.buttons.length) popup.tap(choose(popup.buttons), new Event('click'));
  else if (popup) popup.close();
  else if (dialog?.content instanceof AssignKeyModal) handOver(app, book, dialog.content, choose);
  else if (dialog?.content instanceof TaskNotDoneForm) {
    dialog.content.notes = words;
    dialog.content.confirm();
  } else if (dialog) {
    // Whether an open walk is gone on with.
    const { modal } = dialog.content as { modal: ModalHandle };
    modal.close(choose(['resume', 'abort', 'create', undefined]));
  }
  return !!(popup ?? dialog);
}

/** In the list; the dialog is the same as after a scan. */
export function chooseKey(app: ShiftApp, choose: Choose): void {
  const keys = app.get(KeyDAO).getKeyTreeForZone(SITE)?.keys ?? [];
  const all = keys.flatMap((key) => [key, ...(key.children ?? [])]);
  if (all.length) app.get(KeyScanner).open(choose(all));
}

/** He takes a key, gives back his own, or hands it to somebody else. */
function handOver(app: ShiftApp, book: LogBook, dialog: AssignKeyModal, choose: Choose): void {
  const { key, chosen, keysOnRing, isMine } = dialog;
  const ways = [() => (isMine ? dialog.handBack() : dialog.take())];
  if (key.transferable) ways.push(() => dialog.giveTo(FIRE_BRIGADE));
  book.noteHandOver(app, { taken: [key.id, ...chosen], onRing: keysOnRing.map(({ id }) => id) });
  void choose(ways)();
}

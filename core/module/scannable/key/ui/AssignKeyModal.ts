import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import type { Receiver } from 'core/module/scannable/key/KeyBroker';
import { KeyHandOver, type OnHandOver } from 'core/module/scannable/key/KeyHandOver';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { compareKeys } from 'core/module/scannable/key/keyTree';
import { KEY_ICONS } from 'core/module/scannable/key/ui/keyIcons';
import { ReceiverForm } from 'core/module/scannable/key/ui/ReceiverForm';
import { ScannableType } from 'core/module/scannable/ScannableType';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ToastService } from 'core/utils/toast/ToastService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export interface KeyDialog {
  key: KeyRecord;
  userId: number;
  callbacks?: OnHandOver[];
}

/** Who has a key, and what happens to it now: it is taken, given back or given away. */
@Component({
  selector: 'assign-key-modal',
  imports: [
    DateAndTimePipe,
    FoldCard,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    LabelPipe,
    ModalHeader,
    NgTemplateOutlet,
    ReceiverForm,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './AssignKeyModal.html',
  styleUrl: './AssignKeyModal.scss',
})
export class AssignKeyModal {
  readonly modal = inject<ModalHandle<KeyDialog>>(ModalHandle);
  readonly key = this.modal.p.key;
  readonly icon = KEY_ICONS[this.key.type]!;
  readonly isMine = this.key.user?.id === this.modal.p.userId;
  readonly ring = this.key.parent?.type === ScannableType.KEY_RING ? this.key.parent : undefined;
  readonly keysOnRing = [...(this.key.children ?? [])].sort(compareKeys);
  /** Those that are taken together with their ring: all but what a colleague has. */
  readonly chosen = new Set(this.keysOnRing.filter((key) => !isLent(key) || this.hasAlready(key)).map(({ id }) => id));
  areKeysShown = !this.isMine && this.chosen.size < this.keysOnRing.length;
  isForThirdPerson = false;
  /** Stays while the guard looks at the key again: nobody signs twice. */
  readonly receiver: Receiver = { name: '', notes: '', signature: '' };
  isBusy = false;
  private readonly handOver = inject(KeyHandOver);
  private readonly log = inject(Log);
  private readonly toasts = inject(ToastService);

  canChoose(key: KeyRecord): boolean {
    return !this.isMine && !this.hasAlready(key);
  }

  choose({ id }: KeyRecord): void {
    if (!this.chosen.delete(id)) this.chosen.add(id);
  }

  take(): Promise<void> {
    return this.run(() => this.handOver.take(this.key, [...this.chosen], this.modal.p.callbacks));
  }

  handBack(): Promise<void> {
    return this.run(() => this.handOver.handBack(this.key, this.modal.p.callbacks));
  }

  giveTo(receiver: Receiver): Promise<void> {
    const { callbacks } = this.modal.p;
    return this.run(() => this.handOver.handToThirdPerson(this.key, receiver, [...this.chosen], callbacks));
  }

  private hasAlready(key: KeyRecord): boolean {
    return isLent(key) && key.user?.id === this.modal.p.userId;
  }

  /** Closes when the hand-over is safe. */
  private async run(handOver: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      await handOver();
      this.modal.close();
    } catch (error) {
      this.log.error('The hand-over of a key failed', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
    } finally {
      this.isBusy = false;
    }
  }
}

function isLent({ user }: KeyRecord): boolean {
  return !!user?.date;
}

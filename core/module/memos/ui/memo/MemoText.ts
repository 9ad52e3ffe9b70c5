import { Component, ElementRef, Input, OnDestroy, ViewChild, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { stopCircleOutline, volumeHighOutline } from 'ionicons/icons';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { NumberStepper } from 'core/utils/forms/number/NumberStepper';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Log } from 'core/utils/log/Log';
import { TextToSpeech } from 'core/utils/phone/TextToSpeech';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ stopCircleOutline, volumeHighOutline });

/** What a memo says, larger if need be, or read aloud; and the user's word that he has read it. */
@Component({
  selector: 'memo-text',
  imports: [FormsModule, IonButton, IonIcon, NumberStepper, TranslatePipe],
  templateUrl: './MemoText.html',
  styleUrl: './MemoText.scss',
  host: { '(click)': 'followLink($event)' },
})
export class MemoText implements OnDestroy {
  @Input({ required: true }) memo!: Memo;
  /** Percent. */
  zoom = 100;
  isRead = false;
  readonly voice = inject(TextToSpeech);
  /** That which can be heard. */
  speech?: Promise<void>;
  @ViewChild('text') private readonly text!: ElementRef<HTMLElement>;
  private readonly browser = inject(InAppBrowser);
  private readonly log = inject(Log);
  private readonly memos = inject(MemoDAO);
  private readonly toasts = inject(ToastService);

  ngOnDestroy(): void {
    if (this.speech) this.stop();
  }

  async readAloud(): Promise<void> {
    const speech = (this.speech = this.voice.speak(this.text.nativeElement.innerText.trim()));
    const isHeard = () => this.speech === speech;
    try {
      await speech;
    } catch (error) {
      this.log.warn('TTS failed', error);
      if (isHeard()) this.toasts.showLongToast('UNEXPECTED_ERROR');
    }
    if (isHeard()) this.speech = undefined;
  }

  stop(): void {
    this.speech = undefined;
    this.voice.stop().catch(() => undefined); // it has ended by itself
  }

  confirm(): void {
    void this.memos.markAsConfirmed(this.memo);
  }

  /** Out of the app, which would be gone otherwise. */
  followLink(event: Event): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('[href]');
    if (!link) return;
    event.preventDefault();
    this.browser.openInExternalBrowser(link.href);
  }
}

import { Injectable, inject } from '@angular/core';
import { Platform } from 'core/utils/platform/Platform';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { LocaleCode, currentLanguage } from 'core/utils/translation/translate';

interface Speaker {
  speak(speech: { text: string; locale: string; rate: number }, success: Success, failure: Failure): void;
}

const voices: Readonly<Record<LocaleCode, string>> = {
  de_de: 'de-DE',
  en_us: 'en-GB',
  fr_fr: 'fr-FR',
  pl_pl: 'pl-PL',
};

/** Reads aloud in the user's language. */
@Injectable({ providedIn: 'root' })
export class TextToSpeech extends PluginManager<Speaker> {
  private readonly platform = inject(Platform);

  constructor() {
    super({ PLUGIN_PATH: 'TTS', PLUGIN_NAME: 'TextToSpeech', limitsMs: { speak: NO_LIMIT } });
  }

  /** Resolves at the end of the speech. */
  speak(text: string): Promise<void> {
    return this.ask('speak', { text, locale: voices[currentLanguage()], rate: this.platform.isIOS ? 1.5 : 1 });
  }

  /** A new speech cuts off the one in progress. */
  stop(): Promise<void> {
    return this.speak(' ');
  }
}

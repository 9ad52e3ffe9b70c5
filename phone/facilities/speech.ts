import { wait } from 'phone/bridge/browser';
import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';

interface Spoken {
  text: string;
  locale?: string;
  rate?: number;
}

const MS_PER_CHARACTER = 60;

/** Text-to-speech. Gives the list of all that was said; each is answered when it has been spoken. */
export function speech(): Spoken[] {
  const spoken: Spoken[] = [];
  place('TTS.speak', (options: Spoken, ok: Callback<void>, err: Callback) =>
    answer('TTS.speak', ok, err, async () => {
      spoken.push(options);
      await sayAloud(options);
    }),
  );
  return spoken;
}

/** Browsers without a voice say nothing and never tell that they have ended. */
async function sayAloud({ text, locale, rate = 1 }: Spoken): Promise<void> {
  const utterance = new SpeechSynthesisUtterance(text);
  utterance.lang = locale ?? '';
  utterance.rate = rate;
  if (speechSynthesis.getVoices().length) speechSynthesis.speak(utterance);
  await wait((text.length * MS_PER_CHARACTER) / rate);
}

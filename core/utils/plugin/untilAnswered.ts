import { NO_ANSWER } from 'core/utils/plugin/answerWithin';

/** Asks the phone again for as long as it does not answer at all, and somebody still wants to know. */
export async function untilAnswered<Answer>(ask: () => Promise<Answer>, isWanted = () => true): Promise<Answer> {
  for (;;) {
    try {
      return await ask();
    } catch (error) {
      if (error !== NO_ANSWER || !isWanted()) throw error;
    }
  }
}

/**
 * For what ends something and must not stay undone. Nobody waits for longer than one answer: a silent phone is told again
 * meanwhile, for as long as it is still to end.
 */
export async function tellUntilAnswered(tell: () => Promise<unknown>, isWanted: () => boolean): Promise<void> {
  try {
    await tell();
  } catch (error) {
    if (error === NO_ANSWER && isWanted()) untilAnswered(tell, isWanted).catch(() => undefined); // it has ended by itself
    throw error;
  }
}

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

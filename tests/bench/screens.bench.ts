/*
 * Starts the app with animations on, visits the help ten times and reports the median time; the
 * app is closed even when a visit fails.
 */
import { startApp } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';
import { visitHelp } from 'tests/bench/screenChange';

const CHANGES = 10;

measure('screens', async () => {
  const { page, close } = await startApp({ animated: true });
  try {
    const times: number[] = [];
    while (times.length < CHANGES) times.push(await visitHelp(page));
    return [{ what: 'Screen change until the new screen can be seen', value: median(times), unit: 'ms', aim: 200 }];
  } finally {
    await close();
  }
});

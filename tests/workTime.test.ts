/*
 * Clocks a working day on a phone that is offline and is killed during the break, then lets it
 * connect and compares what reaches the server with the moments of the presses. The times have to
 * survive the restart and be those of the clicks, not of the sending.
 */
import { expect, it } from 'vitest';
import { grantEverything, logIn, tap } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const phone = useKillablePhone();

it('a day that was clocked without a connection is paid as it was worked, though the phone died', async () => {
  const { workTimes } = phone.server.company;
  workTimes.length = 0;
  const pressedAt: number[] = [];
  const press = async (name: RegExp) => {
    const button = page.getByRole('button', { name });
    // Listens before the click and is awaited after it, so the time is taken in the page when the
    // click lands, however long that took.
    const pressed = button.evaluate(
      (element) => new Promise<number>((resolve) => element.addEventListener('click', () => resolve(Date.now()))),
    );
    await button.click(); // it may have to wait for another dialog
    pressedAt.push(await pressed);
  };

  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'guard');
  await page.evaluate(() => window.phone.network.set('none'));
  await tap(page, 'Arbeitszeiterfassung');
  await press(/tarten/);
  await press(/Pause/);
  await page.getByRole('button', { name: 'Fortsetzen' }).waitFor();
  await page.waitForTimeout(1000); // the session is on the phone
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  // The reopened phone is set offline again, or entries could be sent before the check that none
  // arrived.
  await page.evaluate(() => window.phone.network.set('none'));
  await press(/Fortsetzen/);
  await press(/Beenden/);
  await page.waitForSelector('time-clock >> text=/läuft nicht/');
  expect(workTimes).toEqual([]);
  await page.evaluate(() => window.phone.network.set('wifi'));
  await expect.poll(() => workTimes[0]?.end, { timeout: 60_000 }).toBeTruthy();

  expect(workTimes).toMatchObject([{ userId: 101, breaks: [{}] }]);
  const [{ start, end, breaks }] = workTimes;
  // Same order as the presses, since each time is compared with the press at its index.
  const late = [start, breaks[0].start, breaks[0].end!, end!].map((time, index) => Date.parse(time) - pressedAt[index]);
  for (const ms of late) expect(Math.abs(ms)).toBeLessThan(1500);
});

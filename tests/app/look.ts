/*
 * Examines the page as it stands and returns each fault as a line of text, so that an empty list
 * means a pass. One check hands the page to axe, the other measures every visible element itself.
 * Both run inside the browser and change neither size, theme nor language: the caller sets those
 * and calls again for each combination.
 */
import { readFileSync } from 'node:fs';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';

const axeSource = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');

/** What the automatic checker finds against WCAG 2.2, level AA, on the screen or dialog in front. */
export async function accessibilityFaults(page: Page): Promise<string[]> {
  // A reload wipes the window, so axe is put in again whenever it is missing, and only then.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axeSource);
  return page.evaluate(async () => {
    // `target-size` is off in axe unless enabled, even when its tag is asked for.
    const options: RunOptions = {
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      rules: { 'target-size': { enabled: true } },
      resultTypes: ['violations'],
    };
    const { axe } = window as unknown as { axe: { run(options: RunOptions): Promise<AxeResults> } };
    const { violations } = await axe.run(options);
    // One line per element: a rule broken by three buttons gives three. The message is that of the
    // first failed check, or empty if there is none.
    return violations.flatMap(({ id, nodes }) =>
      nodes.map(({ target, any, all }) => `${id}: ${target.join(' ')} (${[...any, ...all][0]?.message ?? ''})`),
    );
  });
}

/** Whatever is cut, sticks out, scrolls sideways or is too small for a thumb in a glove. */
export function layoutFaults(page: Page): Promise<string[]> {
  // Playwright sends this function to the page as source, so its helpers and constants must stay
  // inside it.
  return page.evaluate(() => {
    const LEAST_PX = 48;
    const CONTROLS = 'button, a[href], input, textarea, select, summary, ion-button';
    const faults: string[] = [];

    const describe = (element: Element) => {
      const text = (element.textContent ?? '').trim().replace(/\s+/g, ' ').slice(0, 40);
      return `<${element.localName} class="${element.className}"> "${text}"`;
    };
    const isSeen = (element: Element) =>
      element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      !element.closest('.visually-hidden, .ion-page-hidden, [inert], .leaflet-container');
    /** Only a few pixels off are rounding, or a letter that leans out. */
    const exceeds = (inner: number, outer: number) => inner > outer + 2;

    for (const element of document.body.querySelectorAll('*')) {
      if (!isSeen(element)) continue;
      const { left, right, width, height } = element.getBoundingClientRect();
      if (!width || !height) continue;
      const { overflowX, overflowY } = getComputedStyle(element);

      // With a width of 320, a right edge at 322 passes and one at 323 is a fault; on the left,
      // the limit is -2.
      if (exceeds(right, innerWidth) || exceeds(0, left)) faults.push(`sticks out: ${describe(element)}`);
      const isField = element.matches('input, textarea, select');
      // Fields are left out because they scroll their own long text. With visible overflow nothing
      // is cut, and a child that reaches too far is caught above.
      if (!isField && overflowX !== 'visible' && exceeds(element.scrollWidth, element.clientWidth)) {
        faults.push(`is cut or scrolls sideways: ${describe(element)}`);
      }
      // `auto` and `scroll` don't count: there the rest can be reached by scrolling down.
      const isClipped = overflowY === 'hidden' || overflowY === 'clip';
      if (!isField && isClipped && exceeds(element.scrollHeight, element.clientHeight)) {
        faults.push(`is cut below: ${describe(element)}`);
      }
      // `querySelectorAll` doesn't enter shadow roots, so the scrolling part inside one has to be
      // fetched separately.
      const scroller = element.shadowRoot?.querySelector('.inner-scroll');
      if (scroller && exceeds(scroller.scrollWidth, scroller.clientWidth)) faults.push('the content scrolls sideways');
      // A week side by side has no more room on a narrow phone.
      const least = element.matches('date-dialog .day') ? Math.min(LEAST_PX, innerWidth / 7 - 4) : LEAST_PX;
      // The shorter side counts, with half a pixel for rounding: 47.5 passes. For a day on a 320
      // px screen, 320 / 7 - 4 gives about 41.7, so some 41.2 px are enough.
      if (element.matches(CONTROLS) && Math.min(width, height) < least - 0.5) {
        faults.push(`is only ${Math.round(width)} x ${Math.round(height)} px: ${describe(element)}`);
      }
    }
    return faults;
  });
}

/*
 * Renders rules of each kind and compares the page with whole English sentences. Each case lays
 * its own fields over a shared rule with an amount and a time zone, so the kind follows from what
 * the case adds.
 */
import { TestBed } from '@angular/core/testing';
import { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { ReadableRhythmDirective } from 'core/module/schedule/ui/ReadableRhythmDirective';

const at = { hours: [7], minutes: [30] };
const often = { amount: 1, timezone: 'Europe/Berlin' };

it.each<[string, Partial<ScheduleRule>, string]>([
  ['daily', { rhythm: { ...at, months: [], weekdays: [] } }, "Daily, from 07:30 o'clock"],
  ['weekly', { rhythm: { ...at, weekdays: [0, 4] } }, "Every Monday, Friday from 07:30 o'clock"],
  ['monthly', { rhythm: { ...at, days: [3] } }, "On 3. day of month from 07:30 o'clock"],
  ['yearly', { rhythm: { ...at, months: [11], days: [24] } }, "On 24. December of every year from 07:30 o'clock"],
  ['once', { once_date: '2026-12-24T12:00:00' }, 'Once at 24.12.2026 - 12:00'],
  [
    'with its limits',
    { rhythm: {}, before_time: 90, after_time: 1440 },
    'Daily, to be done 1 time(s) can be started 90 minutes earlier and must be done 1 day at latest',
  ],
])('A task that recurs %s says so in words', (_kind, rule, text) => {
  const page = TestBed.createComponent(ReadableRhythmDirective);
  page.componentInstance.readableScheduleRule = new ScheduleRule({ ...often, ...rule });
  page.detectChanges();
  const lines = [...(page.nativeElement as HTMLElement).querySelectorAll('p')].map((line) => line.textContent.trim());
  // The sentence is spread over several paragraphs and template lines, so these are joined and
  // each run of white space becomes one blank.
  const shown = lines.join(' ').replace(/\s+/g, ' ');
  // Only a part is compared, as the time zone stands in the same text.
  expect(shown).toContain(text);
  expect(shown).toContain('(Europe/Berlin)');
});

it('A rule without a date or a rhythm shows nothing', () => {
  const page = TestBed.createComponent(ReadableRhythmDirective);
  // An amount and a time zone alone give no kind, so not even the zone may appear.
  page.componentInstance.readableScheduleRule = new ScheduleRule(often);
  page.detectChanges();
  expect((page.nativeElement as HTMLElement).textContent).toBe('');
});

import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import { dateAndTimeCommaSeperated } from 'core/utils/filters/DateAndTimeCommaSeperatedPipe';
import { dateAndTime } from 'core/utils/filters/DateAndTimePipe';
import { dateFilter } from 'core/utils/filters/DateFilterPipe';
import { formatDate } from 'core/utils/filters/FormatDatePipe';
import { fullDateName } from 'core/utils/filters/FullDateNamePipe';
import { isoFilter } from 'core/utils/filters/IsoFilterPipe';
import { LineBreakToHtmlPipe } from 'core/utils/filters/LineBreakToHtmlPipe';
import { localDate } from 'core/utils/filters/LocalDatePipe';
import { NotNullPipe, notNull } from 'core/utils/filters/NotNullPipe';
import { optionalOrderBy } from 'core/utils/filters/OptionalOrderByPipe';
import { prettyDate } from 'core/utils/filters/PrettyDatePipe';
import { prettyDayShort } from 'core/utils/filters/PrettyDayShortPipe';
import { prettyWeekdayAndDate } from 'core/utils/filters/PrettyWeekdayAndDatePipe';
import { SearchFilterPipe, searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { showHours } from 'core/utils/filters/ShowHoursPipe';
import { ToArrayPipe } from 'core/utils/filters/ToArrayPipe';
import { translateStatus } from 'core/utils/filters/TranslateStatusPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { webviewPath } from 'core/utils/filters/WebviewPathPipe';
import { LocaleCode, useLanguage } from 'core/utils/translation/translate';

const zone = process.env.TZ;

describe('The display filters', () => {
  beforeEach(() => {
    process.env.TZ = 'Europe/Berlin';
    useLanguage('de_de');
  });

  afterEach(() => {
    process.env.TZ = zone;
    useLanguage('en_us');
  });

  it.each([
    [dateFilter, '04.05.2021'],
    [isoFilter, '05.05.2021 - 00:00'],
    [dateAndTime, '05.05.2021 - 00:00'],
    [showHours, '00:00'],
    [localDate, '04.05.2021, 21:59'],
    [dateAndTimeCommaSeperated, '04.05.2021, 23:59'],
    [prettyDate, '4. Mai 2021'],
    [prettyWeekdayAndDate, 'Dienstag, 4. Mai 2021'],
    [fullDateName, 'Dienstag, 4. Mai 2021'],
    [prettyDayShort, 'Di 4. Mai'],
  ])('%o shows a UTC time of half a minute before midnight in the summer of Berlin as %s', (filter, shown) => {
    expect(filter('2021-05-04T21:59:31')).toBe(shown);
    expect(filter('2021-05-04T23:59:31+02:00')).toBe(shown);
    expect([filter(undefined), filter('soon')]).toEqual(['', '']);
  });

  it.each(['America/New_York', 'Europe/Berlin', 'Asia/Tokyo'])('leave a plain day as it is in %s', (place) => {
    process.env.TZ = place;
    const filters = [dateFilter, localDate, prettyDate, prettyWeekdayAndDate];
    expect(filters.map((filter) => filter('2021-05-04'))).toEqual([
      '04.05.2021',
      '04.05.2021, 00:00',
      '4. Mai 2021',
      'Dienstag, 4. Mai 2021',
    ]);
  });

  it('round a date to the minute unless the pattern shows seconds', () => {
    expect(formatDate('2021-05-04T10:15:31', 'HH:mm - DD.MM.YYYY')).toBe('12:16 - 04.05.2021');
    expect(formatDate('2021-05-04T10:15:31', 'HH:mm:ss')).toBe('12:15:31');
  });

  it.each<[LocaleCode, string, string]>([
    ['de_de', 'Dienstag, 4. Mai 2021', '1 Stunde, 2 Minuten'],
    ['en_us', 'Tuesday, May 4, 2021', '1 hour, 2 minutes'],
    ['fr_fr', 'mardi, 4 mai 2021', '1 heure, 2 minutes'],
    ['pl_pl', 'wtorek, 4 maja 2021', '1 godzina, 2 minuty'],
  ])('speak %s', (language, date, duration) => {
    useLanguage(language);
    expect(prettyWeekdayAndDate('2021-05-04T10:00:00')).toBe(date);
    expect(TestBed.inject(DurationFormat).humanize(3_723_000)).toBe(duration);
  });

  it.each([
    ['FINISHED', 'Abgeschlossen'],
    ['not_started', 'Offen'],
    ['approved', 'Genehmigt'],
    ['no such status', 'NO SUCH STATUS'],
  ])('show the status %s as "%s"', (status, shown) => expect(translateStatus(status)).toBe(shown));

  it('give files of the phone an address that the page can show', () => {
    expect(webviewPath('file:///data/a.jpg')).toBe(`${location.origin}/_app_file_/data/a.jpg`);
    expect(webviewPath('/data/a.jpg')).toBe(webviewPath('file:///data/a.jpg'));
    expect(webviewPath('content://media/1')).toBe(`${location.origin}/_app_content_/media/1`);
    expect(webviewPath('https://example.org/a.jpg')).toBe('https://example.org/a.jpg');
    expect(webviewPath(undefined)).toBeUndefined();
  });

  const zones = [
    { name: 'Werkstor', zip: 10115, parent: { name: 'Nord' } },
    { name: 'Ärztehaus', zip: 20095 },
    { zip: 30159 },
    { name: 'Zoo', zip: 80331 },
  ];

  it('find what contains the search, in texts and numbers, on every given path', () => {
    const found = (search: string) => searchFilter(zones, search, ['name', 'zip', 'parent.name']);
    expect(found(' NORD ')).toEqual([zones[0]]);
    expect(found('801')).toEqual([]);
    expect(found('803')).toEqual([zones[3]]);
    expect(found('  ')).toBe(zones);
    expect(searchFilter(zones, 'zoo', [])).toEqual([]);
  });

  it('sort by language, nameless entries last, and leave the list alone', () => {
    const names = (reversed: boolean) => optionalOrderBy(zones, 'name', reversed).map(({ name }) => name);
    expect(names(false)).toEqual(['Ärztehaus', 'Werkstor', 'Zoo', undefined]);
    expect(names(true)).toEqual(['Zoo', 'Werkstor', 'Ärztehaus', undefined]);
    expect(zones[0].name).toBe('Werkstor');
    expect(optionalOrderBy(zones, 'name', true, true)).toBe(zones);
  });

  it('put entries without a value first or last and keep their order', () => {
    const cards = [{ n: 1, tag: 'a' }, { n: 2 }, { n: 3, tag: null }, { n: 4, tag: 'b' }];
    expect(notNull(cards, 'tag', true).map(({ n }) => n)).toEqual([2, 3, 1, 4]);
    expect(notNull(cards, 'tag').map(({ n }) => n)).toEqual([1, 4, 2, 3]);
  });

  it('work in a template', () => {
    @Component({
      imports: [LineBreakToHtmlPipe, NotNullPipe, SearchFilterPipe, ToArrayPipe, UserNamePipe],
      template: `<p [innerHTML]="note | lineBreakToHtml"></p>
        @for (user of users | toArray | searchFilter: 'a' : ['lastName'] | notNull: 'tag'; track user) {
          {{ user | userName: true }};
        }`,
    })
    class Users {
      readonly note = 'Gate <b>3</b>\nclosed';
      readonly users: Record<string, { firstName: string; lastName: string; tag?: string }> = {
        x: { firstName: 'Anna', lastName: 'Adler' },
        y: { firstName: 'Bert', lastName: 'Koch' },
        z: { firstName: 'Cem', lastName: 'Arslan', tag: '04A2' },
      };
    }
    const screen = TestBed.createComponent(Users);
    screen.detectChanges();
    const element = screen.nativeElement as HTMLElement;
    expect(element.querySelector('p')!.innerHTML).toBe('Gate &lt;b&gt;3&lt;/b&gt;<br>closed');
    expect(element.textContent.replace(/\s+/g, ' ')).toContain('Arslan, C.; Adler, A.;');
  });
});

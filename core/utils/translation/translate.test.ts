import { TestBed } from '@angular/core/testing';
import { Log } from 'core/utils/log/Log';
import { TranslationService } from 'core/utils/translation/TranslationService';
import {
  counted,
  currentLanguage,
  escapeHtml,
  numberText,
  resolveLanguage,
  translate,
  useLanguage,
  type LocaleCode,
  type TranslationParams,
} from 'core/utils/translation/translate';
import { translateSettings } from 'core/utils/translation/translateSettings';

afterEach(() => useLanguage('en_us'));

describe('A text', () => {
  it.each<[what: string, key: string, params: TranslationParams | undefined, text: string]>([
    [
      'gets its parameters',
      'TOUR_TIME_UNDERCUT',
      { minutes: 12 },
      'The minimum duration of 12 minute(s) for this tour was undercut.',
    ],
    [
      'leaves out a parameter that is not given',
      'TOUR_TIME_UNDERCUT',
      undefined,
      'The minimum duration of  minute(s) for this tour was undercut.',
    ],
    ['shows a zero', 'EXECUTED_X_OF_Y', { x: 0, y: 3 }, '0 of 3 executed'],
    ['takes a parameter as it stands', 'IN_TIME', { time: '<b>$&</b> {{time}}' }, 'In <b>$&</b> {{time}}'],
    [
      'shows an escaped name as it was written',
      'CHECKPOINT_SCANNED_DETAILED',
      { name: escapeHtml('<i>Gate</i> & "yard"') },
      "Checkpoint '&lt;i&gt;Gate&lt;/i&gt; &amp; &quot;yard&quot;' scanned",
    ],
    ['leaves single braces to the phone', 'LS_CHANGE_TO', {}, 'Change to "{backgroundPermissionOptionLabel}"'],
    ['keeps the blank at its end', 'NEXT_CHECKPOINT', undefined, 'Next: '],
    ['without a key comes back unchanged', 'Gate {{name}}', { name: 'North' }, 'Gate {{name}}'],
    ['that names something of every object is no key', 'constructor', undefined, 'constructor'],
  ])('%s', (_what, key, params, text) => {
    expect(translate(key, params)).toBe(text);
  });

  it('follows the language in force, which an unknown one does not replace', () => {
    useLanguage('de_de');
    expect(translate('TOUR')).toBe('Rundgang');
    useLanguage('pl_pl');
    expect(() => useLanguage('es_es' as LocaleCode)).toThrow('es_es');
    expect([currentLanguage(), translate('TOUR')]).toEqual(['pl_pl', 'Obchód']);
  });
});

it.each([
  ['de', 'de_de'],
  ['de-AT', 'de_de'],
  ['fr-CA', 'fr_fr'],
  ['pl_PL', 'pl_pl'],
  ['EN-gb', 'en_us'],
  ['es-ES', 'en_us'],
  ['', 'de_de'],
  [undefined, 'de_de'],
])('A phone in the language %j starts in %s', (languageTag, localeCode) => {
  expect(resolveLanguage(languageTag)).toBe(localeCode);
});

describe('Settings', () => {
  it('get texts for their keys and keep everything else', () => {
    const onClose = () => undefined;
    const settings = {
      title: 'replaced by the key',
      titleI18n: 'CHECKPOINT_LOCKED',
      templateI18nParam: ['VISITABLE_CHECKPOINTS', { checkpointList: '<br>• Gate' }],
      okTextI18n: 'No key',
      cancelTextI18n: undefined,
      isAlert: true,
      onClose,
    } as const;
    const before = { ...settings };
    expect(translateSettings(settings)).toStrictEqual({
      title: 'The checkpoint can not be scanned due to the given order.',
      template: 'The following checkpoints must be scanned in advance:<br><br>• Gate',
      okText: 'No key',
      isAlert: true,
      onClose,
    });
    expect(settings).toEqual(before);
  });
});

it.each<[LocaleCode, string[]]>([
  ['en_us', ['0 days', '0.5 days', '1 day', '-1 day', '2 days', '1.50']],
  ['de_de', ['0 Tage', '0,5 Tage', '1 Tag', '-1 Tag', '2 Tage', '1,50']],
  ['fr_fr', ['0 jour', '0,5 jour', '1 jour', '-1 jour', '2 jours', '1,50']],
])('In %s a number has its own point and the word that fits it', (language, texts) => {
  useLanguage(language);
  const days = [0, 0.5, 1, -1, 2].map((count) => counted(count, 'DAY', 'DAYS'));
  expect([...days, numberText(1.5, 2)]).toEqual(texts);
});

describe('The translation service', () => {
  const info = vi.fn();
  let translation: TranslationService;

  beforeEach(() => {
    info.mockClear();
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: { file: { info } } }] });
    translation = TestBed.inject(TranslationService);
  });

  it('shows a text without a key as it is and logs it', async () => {
    expect(await translation.translate('YES')).toBe('Yes');
    expect(info).not.toHaveBeenCalled();
    expect(await translation.translate('Gate 3')).toBe('Gate 3');
    expect(info).toHaveBeenCalledWith('Toast (missing locale): Gate 3');
  });

  it('translates a list in its order, or fails with the key that is missing', async () => {
    expect(await translation.translateArray(['YES', 'NO'])).toEqual(['Yes', 'No']);
    await expect(translation.translateArray(['YES', 'MISSING'])).rejects.toBe('MISSING');
  });

  it('translates the records of a list in place', async () => {
    const list = [{ nameI18n: 'YES' }, { nameI18n: 'NO' }];
    expect(await translation.translateSettingsArray(list)).toBe(list);
    expect(list).toEqual([{ name: 'Yes' }, { name: 'No' }]);
  });
});

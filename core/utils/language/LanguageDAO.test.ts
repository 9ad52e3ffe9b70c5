/*
 * Runs `LanguageDAO` with its real stores and hooks; only the server call is mocked, and the
 * logged-in user is a variable of the suite. `start` sets the phone's language, builds fresh
 * services and performs the start-up step, then `logIn` plays the end of a login. The tests cover
 * the first language of a phone, the separate choices of phone and user, and the choice among the
 * customer's translations.
 */
import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { ContentLanguage } from 'core/utils/language/ContentLanguage';
import { LanguageBroker } from 'core/utils/language/LanguageBroker';
import { LanguageDAO, startLanguage } from 'core/utils/language/LanguageDAO';
import { Session } from 'core/utils/storage/session/Session';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';
import { SESSION } from 'core/utils/tokens/SESSION';
import { SESSION_SERIALIZER } from 'core/utils/tokens/SESSION_SERIALIZER';
import { currentLanguage, useLanguage } from 'core/utils/translation/translate';

describe('LanguageDAO', () => {
  let user: { id: number } | null;
  let changes: string[];
  let hooks: HookService;
  const getLanguages = vi.fn<LanguageBroker['getLanguages']>();

  function start(phoneLanguage: string): LanguageDAO {
    // An own property that hides the getter of the prototype. It has to be configurable, or
    // `afterEach` could not delete it and bring the real language back.
    Object.defineProperty(navigator, 'language', { value: phoneLanguage, configurable: true });
    // New instances for each start: the DAO has no active language yet, so its first one is not a
    // change.
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [
        ...testStorage({ user: () => user }),
        { provide: SESSION, useExisting: Session },
        { provide: SESSION_SERIALIZER, useExisting: SessionSerializer },
        { provide: LanguageBroker, useValue: { getLanguages } },
      ],
    });
    TestBed.inject(Config).stage.session.persist = false;
    hooks = TestBed.inject(HookService);
    // Registered before the start-up step, so that an announcement made during it would be
    // noticed.
    hooks.register('LANGUAGE_CHANGED', (name: string) => changes.push(name));
    startLanguage();
    return TestBed.inject(LanguageDAO);
  }

  function logIn(id: number): void {
    // Must come before the hook: its handler reads the user's storage, which asks for this user.
    user = { id };
    hooks.execute('LOGIN_COMPLETE');
  }

  beforeEach(() => {
    localStorage.clear();
    [user, changes] = [null, []];
  });

  afterEach(() => {
    Reflect.deleteProperty(navigator, 'language');
    // The translation language lives outside the test bed and would otherwise leak into other
    // tests.
    useLanguage('en_us');
  });

  // Only the part before "-" or "_" counts: "fr-CA" gives "fr" and so FRENCH. "es" and the empty
  // text match no language of the app and end in GERMAN.
  it.each([
    ['fr-CA', 'FRENCH', 'fr_fr'],
    ['en', 'ENGLISH', 'en_us'],
    ['pl_PL', 'POLISH', 'pl_pl'],
    ['es-ES', 'GERMAN', 'de_de'],
    ['', 'GERMAN', 'de_de'],
  ])('a phone set to "%s" starts in %s, without announcing a change', (phone, name, locale) => {
    expect(start(phone).getSystemLanguage()).toBe(name);
    expect(currentLanguage()).toBe(locale);
    expect(localStorage.getItem('qlm_language')).toBe(JSON.stringify([name]));
    expect(changes).toEqual([]);
  });

  it('hands a language picked on the login screen to whoever logs in next, and keeps the choices apart', () => {
    const languages = start('de-DE');
    logIn(1);
    languages.saveUserLanguage('POLISH');
    languages.saveUserLanguage('POLISH');
    // The second save activates the language that is already active, so it announces nothing.
    expect(changes).toEqual(['POLISH']);

    user = null;
    languages.loadSystemLanguage();
    expect(changes).toEqual(['POLISH', 'GERMAN']);
    logIn(1);
    expect(languages.getUserLanguage()).toBe('POLISH');

    user = null;
    // Unlike the language found on the phone, this one is a pick: the next login writes it over
    // the POLISH that user 1 had stored.
    languages.saveSystemLanguage('ENGLISH');
    logIn(1);
    expect(languages.getUserLanguage()).toBe('ENGLISH');
    logIn(2);
    expect(languages.getUserLanguage()).toBe('ENGLISH');
    // An unknown name is ignored without an error, and the stored choice stays.
    languages.saveUserLanguage('KLINGON');
    expect(languages.getUserLanguage()).toBe('ENGLISH');
  });

  // With "de-DE" German comes first and there is no second language. With "ro-RO", which the app
  // does not speak, Romanian comes first and German second: "Foc (Feuer)". Equal texts are shown
  // once, and an empty one is passed over. Where neither language has a text, the customer's
  // default (2) is used, then the first text there is.
  it.each<{ phone: string; texts: Record<number, string>; name?: string }>([
    { phone: 'de-DE', texts: { 1: 'Feuer', 3: 'Foc' }, name: 'Feuer' },
    { phone: 'ro-RO', texts: { 1: 'Feuer', 3: 'Foc' }, name: 'Foc (Feuer)' },
    { phone: 'ro-RO', texts: { 1: 'Alarm', 3: 'Alarm' }, name: 'Alarm' },
    { phone: 'ro-RO', texts: { 1: 'Feuer', 3: '' }, name: 'Feuer' },
    { phone: 'de-DE', texts: { 2: 'Fire', 3: 'Foc' }, name: 'Fire' },
    { phone: 'de-DE', texts: { 3: 'Foc' }, name: 'Foc' },
    { phone: 'de-DE', texts: {} },
  ])('on a phone set to $phone the texts $texts read "$name"', async ({ phone, texts, name }) => {
    // Covers each step of the conversion: codes become lower case, `langKey` and a `default` of
    // false disappear, and the inactive FR is dropped.
    getLanguages.mockResolvedValue([
      { language_id: 1, name: 'DE', active: true, langKey: 'GERMAN', default: false },
      { language_id: 2, name: 'EN', active: true, default: true },
      { language_id: 3, name: 'RO', active: true },
      { language_id: 4, name: 'FR', active: false },
    ]);
    const languages = start(phone);
    languages.saveSystemLanguage('GERMAN');
    await languages.fetchLanguages();
    expect(languages.getLanguages()).toEqual<ContentLanguage[]>([
      { id: 1, name: 'de' },
      { id: 2, name: 'en', default: true },
      { id: 3, name: 'ro' },
    ]);
    // The login activates the language with the fetched list in place, and that is when the
    // languages for the texts are picked.
    logIn(1);
    const names = Object.entries(texts).map(([id, translation]) => ({ language_id: Number(id), translation }));
    expect(languages.findTranslation(names).name).toBe(name);
  });
});

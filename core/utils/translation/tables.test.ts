import { LanguageEnglish, type TranslationKey, type TranslationTable } from 'core/utils/translation/LanguageEnglish';
import { LanguageFrench } from 'core/utils/translation/LanguageFrench';
import { LanguageGerman } from 'core/utils/translation/LanguageGerman';
import { LanguagePolish } from 'core/utils/translation/LanguagePolish';

const keys = Object.keys(LanguageEnglish) as TranslationKey[];

/** What the code and the screens rely on in a text, whatever its language. */
const fixedParts = (text: string) => ({
  placeholders: (text.match(/{+\s*\w+\s*}+/g) ?? []).sort(),
  markup: (text.match(/<[^>]+>/g) ?? []).map((element) => element.replace(/ href="[^"]*"/, '')).sort(),
  newlines: text.split('\n').length,
  blanksAtEnds: [/^\s*/.exec(text)?.[0], /\s*$/.exec(text)?.[0]],
});

const fixedPartsOf = (table: TranslationTable) => Object.fromEntries(keys.map((key) => [key, fixedParts(table[key])]));

describe.each<[string, TranslationTable]>([
  ['German', LanguageGerman],
  ['French', LanguageFrench],
  ['Polish', LanguagePolish],
])('The %s texts', (_language, table) => {
  it('have the keys of the English ones, in their order', () => {
    expect(Object.keys(table)).toEqual(keys);
  });

  it('keep placeholders, markup, line breaks and blanks at the ends', () => {
    expect(fixedPartsOf(table)).toEqual(fixedPartsOf(LanguageEnglish));
  });

  it('are translated: a few single words are the same in English, phrases never', () => {
    const same = keys.filter((key) => table[key] === LanguageEnglish[key] && !key.startsWith('SUPPORT_HOTLINE'));
    expect(same.filter((key) => table[key].includes(' '))).toEqual([]);
    expect(same.length).toBeLessThan(40);
  });

  it('offer each language under its own name', () => {
    const { GERMAN, ENGLISH, FRENCH, POLISH } = table;
    expect([GERMAN, ENGLISH, FRENCH, POLISH]).toEqual(['Deutsch', 'English', 'Français', 'Polski']);
  });

  it('never let a line begin with a mark that belongs to the word before', () => {
    expect(keys.filter((key) => / [:;!?%»…]|« /.test(table[key]))).toEqual([]);
  });
});

it.each<[string, TranslationTable, foreignMark: RegExp]>([
  ['German', LanguageGerman, /["”«»']/],
  ['French', LanguageFrench, /["„“”']/],
  ['Polish', LanguagePolish, /["“«»']/],
])('The %s texts have the quotation marks of their language', (_language, table, foreignMark) => {
  expect(keys.filter((key) => foreignMark.test(table[key].replace(/<[^>]+>/g, '')))).toEqual([]);
});

it('No line of a Polish text ends with a one-letter word', () => {
  expect(keys.filter((key) => /(^|[\s(„>])[aiouwz] /i.test(LanguagePolish[key]))).toEqual([]);
});

/*
 * Builds the option lists for the choice fields of the form page. Small factory functions make the
 * entries that occur in several lists, and sampleEntries puts them together afresh at every call,
 * so that only the strings are shared.
 */
import * as _ from 'core/utils/_';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectTextEntry } from 'core/utils/forms/select/SelectTextEntry';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';

const FIRST = 'Name vom ersten Eintrag';
const SECOND = 'Name vom zweiten Eintrag';

/**
 * A function and not a constant, because two lists begin with this entry: one shared object would
 * carry the answer from one field into the other.
 */
const described = () =>
  new SelectEntry({ name: FIRST, description: `Beschreibung vom ersten Eintrag: ${LoremIpsum.short}` });
const freeText = () => new SelectTextEntry({ name: 'Freitext' });
/**
 * The names come from randomString at every call, so nothing can rely on finding a certain one.
 */
const random = (count: number) => _.range(count).map(() => new SelectEntry({ name: _.randomString(8) }));

/** What the choice fields of the style guide offer. Each has entries of its own: the answer is written into them. */
export function sampleEntries() {
  // The return type is inferred, so these keys are also the names under which the form page
  // reaches its lists. The one called many holds 21 entries: twenty random ones and the free text.
  return {
    described: [
      described(),
      new SelectEntry({
        name: SECOND,
        description: `Beschreibung vom zweiten Eintrag: ${LoremIpsum.short}`,
        highlight: 'Hervogehobene Besonderheit',
        highlightIcon: 'flash-outline',
      }),
    ],
    some: random(6),
    plain: [new SelectEntry({ name: FIRST }), new SelectEntry({ name: SECOND })],
    withText: [described(), freeText()],
    long: [
      new SelectEntry({ name: FIRST }),
      new SelectEntry({ name: `${SECOND}: ${LoremIpsum.short}`, description: LoremIpsum.short }),
    ],
    many: [...random(20), freeText()],
    withTextToo: [new SelectEntry({ name: FIRST }), freeText()],
  };
}

import { StringContains } from 'core/utils/search/StringContains';

describe('What was searched for', () => {
  it.each([
    { text: 'Haupttor, Tor 2', search: 'TOR', match: ['Haupt', 'tor', ', Tor 2'] },
    { text: 'İstanbul Str. 5', search: 'str.', match: ['İstanbul ', 'Str.', ' 5'] },
    { text: 'Tor 2', search: 'x', match: undefined },
    { text: 'Tor 2', search: '', match: undefined },
    { text: undefined, search: 'Tor', match: undefined },
  ])('"$search" is marked in "$text" as $match', ({ text, search, match }) => {
    const found = Object.assign(new StringContains(), { text, search }).match;
    expect(found && [found.prefix, found.matched, found.suffix]).toEqual(match);
  });
});

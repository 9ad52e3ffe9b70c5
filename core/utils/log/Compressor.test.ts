import { TestBed } from '@angular/core/testing';
import { Config } from 'core/utils/config/Config';
import { Compressor } from 'core/utils/log/Compressor';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';

describe('The compressor', () => {
  const compress = (value: unknown) => TestBed.inject(Compressor).compress(value);
  const parsed = (value: unknown) => JSON.parse(compress(value)) as unknown;

  beforeEach(() => {
    TestBed.inject(Config).stage.api = 'https://api.example.com/api/';
  });

  it.each([
    [null, 'null'],
    [undefined, 'undefined'],
    [5, '"5"'],
    [' two \t\n words ', 'two words'],
    ['GET https://api.example.com/api/zones/7', 'GET zones/7'],
    ['at file:///var/mobile/Containers/Data/Application/a/b', 'at a/b'],
    ['from https://guard:s3cret@updates.example.com/x', 'from https://updates.example.com/x'],
    ['GET users?tagId=04A2B3C4&page=2', 'GET users?tagId=***&page=2'],
    ['GET scannables?identifier=04A2B3C4', 'GET scannables?identifier=***'],
    ['at run (assets/js/app.min.js?1712:1:20) (assets/js/libs.min.js?1712:3:4)', 'at run (app.js:1:20) (lib.js:3:4)'],
  ])('turns %j into %j', (value, text) => expect(compress(value)).toBe(text));

  it('leaves out the ids of identity cards, not those of checkpoints', () => {
    expect(parsed({ tag_id: '04A2', authCardTagId: '04A2', identifier: '04D1' })).toEqual({ identifier: '04D1' });
    const checkpoint = { id: 3, identifier: '04D1', authCard: null };
    const cards = [
      { id: 1, identifier: '04A2', tagId: '04A2', authCard: { user: { id: 7 } } },
      { id: 2, classifier: '04A2', accessCard: { $s: { n: SerializerMapping.AccessCard }, classifier: '04A2' } },
    ];
    const data = [checkpoint, ...cards];
    for (const text of [compress({ data }), compress({ data, size: 5n }), JSON.stringify(withoutSecrets(data))]) {
      expect(text).toContain('04D1');
      expect(text).not.toContain('04A2');
    }
  });

  it('leaves credentials and personal data out, at any depth, and the value itself as it was', () => {
    const request = { body: { id: 1, password: 'x', users: [{ id: 2, firstName: 'Anna' }] }, Authorization: 'y' };
    expect(parsed(request)).toEqual({ body: { id: 1, users: [{ id: 2 }] } });
    expect(request.body.password).toBe('x');
  });

  it('shortens what is nested, harder in a large value', () => {
    const ids = Array.from({ length: 25 }, () => 'a');
    expect(parsed({ ids })).toEqual({ ids: [...ids.slice(0, 10), '+15'] });
    expect(parsed(ids)).toHaveLength(25);
    const large = parsed({ ids, text: 'b'.repeat(5000) });
    expect(large).toEqual({ ids: ['a', 'a', 'a', '+22'], text: `${'b'.repeat(45)}[...]` });
  });

  it('tells what an error says, and never fails itself', () => {
    expect(parsed(new Error('Fault'))).toMatchObject({ msg: 'Fault' });
    const circle: Record<string, unknown> = {};
    circle['self'] = circle;
    expect(compress(circle)).toMatch(/^Log failed: Converting circular structure/);
    const unwritable = { size: 5n, data: { id: 1, password: 'x' } };
    expect(compress(unwritable)).toMatch(/^Log failed: {"id":1} \(/);
  });
});

/*
 * Resolves one entry whose ids cover three cases, found in the table (7), null, and absent from it
 * (3), and checks that the reply's own array comes back, changed in place.
 */
import { ResultResolverService } from 'core/utils/http/ResultResolverService';

describe('The result resolver', () => {
  it('puts the records of a reply in the place of their ids, under shorter names', () => {
    const creator = { name: 'Berg' };
    const entry = { id: 1, entities: { creator_id: 7, zone_id: null, occurrence_type_id: 3 } };
    const reply = { result: [entry], entities: { creator_id: { 7: creator }, occurrence_type_id: {} } };
    const result = new ResultResolverService().resolve(reply);
    expect(result).toBe(reply.result);
    expect(entry.entities).toEqual({ creator, zone: null, occurrenceType: undefined });
  });
});

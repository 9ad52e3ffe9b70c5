/*
 * Runs `PasswordRuleDAO.validate` against sample rules and compares the requirements that fail
 * with those expected. The table enters the same password twice, so confirmation cannot be the
 * cause of a failure there; the second test covers empty and differing entries.
 */
import { PasswordRule } from 'core/module/password/PasswordRule';
import { PasswordCheck, PasswordRuleDAO } from 'core/module/password/PasswordRuleDAO';
import { service } from 'core/utils/service';

const RULE = { min_length: 8, require_capital: 1, require_lower: 1, require_number: 2, require_special: 0 };
const ASKS_FOR_SIGNS = { min_length: 4, require_special: 2 };

const met = (check: PasswordCheck) => Object.entries(check).flatMap(([name, isMet]) => (isMet ? [name] : []));

describe('A new password', () => {
  // "Abcdefg1" has one digit where two are asked. "Äbcdef12" fails because Ä does not count as a
  // capital, while in "ab ü" the space and the ü make up the two special signs.
  it.each<[string, Partial<PasswordRule>, string[]]>([
    ['Abcdef12', RULE, []],
    ['Abcdefg1', RULE, ['require_number']],
    ['Abcde12', RULE, ['min_length']],
    ['abcdef12', RULE, ['require_capital']],
    ['ABCDEF12', RULE, ['require_lower']],
    ['Äbcdef12', RULE, ['require_capital']],
    ['ab ü', ASKS_FOR_SIGNS, []],
    ['abc!', ASKS_FOR_SIGNS, ['require_special']],
    ['x', {}, []],
  ])('"%s" lacks of %j: %j', (password, values, lacking) => {
    const rule = new PasswordRule(values);
    const check = service(PasswordRuleDAO).validate(rule, password, password);
    // Requirements of 0 drop out here, so `require_special: 0` is not expected to be reported
    // either way.
    const asked = (Object.keys(values) as (keyof typeof RULE)[]).filter((name) => values[name]);
    expect(asked.filter((name) => !check[name])).toEqual(lacking);
    expect([check.validWithoutConfirmation, check.valid]).toEqual([!lacking.length, !lacking.length]);
  });

  it('has to be there, and to be repeated exactly', () => {
    const validate = (...entries: string[]) => service(PasswordRuleDAO).validate(new PasswordRule(RULE), ...entries);
    // Two empty entries are equal, and still not even `matches` is true.
    expect(met(validate('', ''))).toEqual([]);
    expect(validate('Abcdef12', 'Abcdef13')).toMatchObject({
      matches: false,
      validWithoutConfirmation: true,
      valid: false,
    });
  });
});

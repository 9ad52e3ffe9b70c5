/*
 * Fetches password rules through the broker and measures an entry against one of them. `validate`
 * works without the server: it fills one flag per requirement, counting characters with
 * `findPattern`, then folds the flags into two verdicts, with and without the confirmation. The
 * single flags are for display, the verdicts for deciding.
 */
import { Injectable, inject } from '@angular/core';
import { PasswordRule } from 'core/module/password/PasswordRule';
import { PasswordRuleBroker } from 'core/module/password/PasswordRuleBroker';
import { DAO } from 'core/utils/http/DAO';

/** Everything that is neither letter from A to Z nor digit is special: signs, blanks, umlauts. */
const PASSWORD_PATTERN = { UPPER: '[A-Z]', LOWER: '[a-z]', NUMBER: '[0-9]', SPECIAL: '[^A-Za-z0-9]' } as const;

export interface PasswordCheck {
  not_empty: boolean;
  min_length: boolean;
  require_capital: boolean;
  require_lower: boolean;
  require_number: boolean;
  require_special: boolean;
  /** The confirmation is the same. */
  matches: boolean;
  validWithoutConfirmation: boolean;
  valid: boolean;
}

@Injectable({ providedIn: 'root' })
export class PasswordRuleDAO extends DAO {
  private readonly broker = inject(PasswordRuleBroker);

  async getPasswordRule(): Promise<PasswordRule> {
    return new PasswordRule(await this.broker.getPasswordRule());
  }

  async getDefaultPasswordRule(): Promise<PasswordRule> {
    return new PasswordRule(await this.broker.getDefaultPasswordRule());
  }

  /**
   * An empty password fails each flag, also when the rule asks for nothing, so it is never valid.
   */
  validate(rule: PasswordRule, password = '', confirmation = ''): PasswordCheck {
    const has = (pattern: string, count: number | undefined) => !!password && findPattern(password, pattern, count);
    const check = {
      not_empty: !!password,
      min_length: !!password && password.length >= (rule.min_length ?? 0),
      require_capital: has(PASSWORD_PATTERN.UPPER, rule.require_capital),
      require_lower: has(PASSWORD_PATTERN.LOWER, rule.require_lower),
      require_number: has(PASSWORD_PATTERN.NUMBER, rule.require_number),
      require_special: has(PASSWORD_PATTERN.SPECIAL, rule.require_special),
      matches: !!password && password === confirmation,
    };
    const classes = ['require_capital', 'require_lower', 'require_number', 'require_special'] as const;
    // A count of 0 gives a false flag, so the flag matters only where the rule asks for more than
    // 0. With `require_number` 2, 'Ab1' has one digit and fails; with 0 it passes.
    const validWithoutConfirmation = check.min_length && classes.every((name) => check[name] || !(rule[name]! > 0));
    return { ...check, validWithoutConfirmation, valid: validWithoutConfirmation && check.matches };
  }
}

/** False when none are asked for, true when the count is empty. */
function findPattern(text: string, pattern: string, count: number | undefined): boolean {
  if (count === 0) return false;
  // The `g` makes `match` return all hits, not just the first; without a hit it returns null,
  // which counts as 0.
  return (text.match(new RegExp(pattern, 'g'))?.length ?? 0) >= (count ?? 0);
}

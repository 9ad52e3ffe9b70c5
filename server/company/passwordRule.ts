/**
 * Holds the company's rule for passwords and checks one against it; each require_ field is a least
 * count, not a switch.
 */
interface PasswordRule {
  id: number;
  min_length: number;
  require_number: number;
  require_capital: number;
  require_lower: number;
  require_special: number;
}

export function passwordRule(): PasswordRule {
  return { id: 1, min_length: 8, require_number: 2, require_capital: 1, require_lower: 1, require_special: 0 };
}

export function fulfils(rule: PasswordRule, password: string): boolean {
  // Needs the g flag: without it match() stops at the first hit. No hit gives null, hence the 0.
  const count = (characters: RegExp) => password.match(characters)?.length ?? 0;
  return (
    password.length >= rule.min_length &&
    count(/[0-9]/g) >= rule.require_number &&
    count(/[A-Z]/g) >= rule.require_capital &&
    count(/[a-z]/g) >= rule.require_lower &&
    count(/[^0-9A-Za-z]/g) >= rule.require_special
  );
}

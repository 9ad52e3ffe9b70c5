import { isCardId } from 'core/utils/log/isCardId';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';

const SECRETS = new Set(['token', 'password', 'Authorization', 'tag_id', 'tagId', 'authCardTagId']);

/** A copy for logs and consoles. */
export function withoutSecrets(value: unknown): unknown {
  const copy = serialisableCopy(value);
  const seen = new Set<unknown>();
  const clean = (part: unknown): void => {
    if (typeof part !== 'object' || part === null || seen.has(part)) return;
    seen.add(part);
    const fields = part as Record<string, unknown>;
    for (const key of Object.keys(fields)) {
      if (SECRETS.has(key) || isCardId(key, fields)) delete fields[key];
      else clean(fields[key]);
    }
  };
  clean(copy);
  return copy;
}

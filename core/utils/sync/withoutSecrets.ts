/*
 * Copies a value through serialisableCopy and picks out the secret members, either by exact name,
 * capitals included, or by isCardId.
 */
import { isCardId } from 'core/utils/log/isCardId';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';

const SECRETS = new Set(['token', 'password', 'Authorization', 'tag_id', 'tagId', 'authCardTagId']);

/** A copy for logs and consoles. */
export function withoutSecrets(value: unknown): unknown {
  return serialisableCopy(value, (member, record) => SECRETS.has(member) || isCardId(member, record));
}

import { MalformedException } from 'core/utils/errors/$error';
import { isModel } from 'core/utils/helpers/models';
import type { Serializer } from 'core/utils/storage/Serializer';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import type { SessionPool } from 'core/utils/storage/session/Session';
import { PieceKind, SessionPiece } from 'core/utils/storage/session/SessionPiece';

type Holder = Record<string, unknown>;

/** Builds the session from its rows. Every hash gives one instance, whichever slices hold it. */
export function restorePool(pieces: Stored<SessionPiece>[], serializer: Pick<Serializer, 'inject'>): SessionPool {
  const roots = new Map<string, unknown>();
  const instances = new Map<string, unknown>();
  const models = pieces.filter(({ path }) => path === PieceKind.MODEL).map(({ data }) => data);
  if (!models.every(isModel)) throw new MalformedException('A model of the session is damaged');

  for (const { path, type, data } of pieces) if (path === PieceKind.ROOT) roots.set(type, data);
  for (const record of [...models, ...[...roots.values()].filter(isModel)]) {
    instances.set(record.$s.h, serializer.inject(record));
  }

  const instanceOf = (held: unknown): unknown => {
    if (!isModel(held)) return held;
    const { h, n } = held.$s;
    // A link without its row is a missing value. A model without a row was made by the class that holds it.
    if (!instances.has(h) && n !== undefined) instances.set(h, serializer.inject(held));
    return instances.get(h);
  };

  const connected = new Set<unknown>();
  const connect = (holder: unknown): void => {
    if (typeof holder !== 'object' || holder === null || connected.has(holder)) return;
    connected.add(holder);
    for (const [key, held] of Object.entries(holder)) {
      if (key === '$s') continue;
      if (isModel(held)) (holder as Holder)[key] = instanceOf(held);
      else connect(held);
    }
  };

  // Grows while it is walked.
  for (const instance of instances.values()) connect(instance);
  for (const root of roots.values()) if (!isModel(root)) connect(root);
  return Object.fromEntries(
    [...roots].filter(([, root]) => root !== undefined).map(([slice, root]) => [slice, instanceOf(root)]),
  );
}

/** The hashes of all models that a value leads to, itself included. */
export function hashesIn(value: unknown): Set<string> {
  const hashes = new Set<string>();
  const seen = new Set<unknown>();
  const open = [value];
  while (open.length) {
    const next = open.pop();
    if (typeof next !== 'object' || next === null || seen.has(next)) continue;
    seen.add(next);
    if (isModel(next)) hashes.add(next.$s.h);
    for (const held of Object.values(next)) open.push(held);
  }
  return hashes;
}

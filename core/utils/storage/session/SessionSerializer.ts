import { Injectable, inject } from '@angular/core';
import { chunk } from 'es-toolkit';
import { MalformedException, NotFound } from 'core/utils/errors/$error';
import { Identified, containsModelDeep, isModel } from 'core/utils/helpers/models';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';
import { Serializer } from 'core/utils/storage/Serializer';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { QueryFilterOp } from 'core/utils/storage/database/adapter/QueryFilterOp';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { removeAt, setAt, valueAt } from 'core/utils/storage/paths';
import { DefaultInstances } from 'core/utils/storage/session/DefaultInstances';
import { Session, type SessionPool } from 'core/utils/storage/session/Session';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionLoaderStorage } from 'core/utils/storage/session/SessionLoaderStorage';
import type { SliceStore } from 'core/utils/storage/session/SessionManager';
import { PieceKind, SessionPiece } from 'core/utils/storage/session/SessionPiece';
import { isMistake } from 'core/utils/storage/session/isMistake';
import { hashesIn, restorePool } from 'core/utils/storage/session/restorePool';
import { StoredForm, linkTo, storedForm } from 'core/utils/storage/session/storedForm';

type Fields = Record<string, unknown>;

/** The row of a slice itself, and the model in it when the slice is one. */
interface Root {
  hash: string;
  model?: string;
}

const ROWS_PER_STATEMENT = 50;
/** Some phones take no more than 999 values in a statement. */
const HASHES_PER_STATEMENT = 500;
/** Fewer rows are what a login leaves that never came to an end. */
const ROWS_OF_NO_SESSION = 2;

/**
 * Persists the slices of the session: one row for each slice and one for each model, linked by hash.
 *
 * All writes run one after the other. Each one leaves a session that can be restored, wherever the phone dies: new
 * models are written first, then the slice that links to them, and what nobody links to any more goes last.
 */
@Injectable({ providedIn: 'root' })
export class SessionSerializer implements SliceStore {
  private readonly rows = inject(SessionIndexedStorage);
  private readonly serializer = inject(Serializer);
  private readonly defaults = inject(DefaultInstances);
  private readonly session = inject(Session);
  private readonly times = inject(SessionLoaderStorage);
  /** By slice, the hashes of the models that are stored for it. */
  private readonly stored = new Map<string, Set<string>>();
  /** By hash, the slice that stored the model first: its name stands in the row for good. */
  private readonly owners = new Map<string, string>();
  private readonly roots = new Map<string, Root>();
  /** Slices that could not be written, as on a full or silent phone. The next write that succeeds brings all of them. */
  private readonly behind = new Set<string>();
  /** Since the start of the app, whether the rows were looked at. */
  private areRowsKnown = false;
  /** The rows are those of an ended session, which the phone has not removed yet. */
  private areRowsOld = false;
  /** The database has left a change without an answer: nobody waits for it until it answers again. */
  private isSilent = false;
  /** How many sessions have ended whose removal has not begun. */
  private endings = 0;
  private readonly waitingSaves = new Map<string, { value: unknown; done: Promise<void> }>();
  private queue: Promise<unknown> = Promise.resolve();

  /** Writes the whole slice. Calls that come while one is still waiting share its write. */
  save(slice: string, value: unknown): Promise<void> {
    const waiting = this.waitingSaves.get(slice);
    if (waiting) {
      waiting.value = value;
      return waiting.done;
    }
    const save = { value, done: Promise.resolve() };
    save.done = this.enqueueWrite(slice, () => this.writeSlice(slice, save.value));
    this.waitingSaves.set(slice, save);
    return save.done;
  }

  /** Writes what lies at the path, and the models there that are not stored yet. */
  update(slice: string, path: string, value: unknown): Promise<void> {
    this.waitingSaves.delete(slice);
    return this.enqueueWrite(slice, () =>
      this.behind.has(slice) ? this.writeSlice(slice, value) : this.writePath(slice, path, value),
    );
  }

  updateModel(slice: string, model: Identified, shallow = false): Promise<void> {
    this.waitingSaves.delete(slice);
    return this.enqueueWrite(slice, () =>
      this.behind.has(slice)
        ? this.writeSlice(slice, this.session.get()[slice])
        : this.writeModel(slice, model, shallow),
    );
  }

  /** Removes one slice, or the whole session. */
  unset(slice?: string): Promise<void> {
    if (slice) {
      this.waitingSaves.delete(slice);
      return this.enqueueWrite(slice, () => this.removeSlice(slice));
    }
    this.waitingSaves.clear();
    this.endings++;
    return this.enqueue(() => {
      this.endings--;
      this.behind.clear();
      this.areRowsOld = true;
      return this.change(() => this.removeAll());
    });
  }

  hasSession(): Promise<boolean> {
    return this.enqueue(async () => (await this.rows.getSize()) > ROWS_OF_NO_SESSION);
  }

  load(): Promise<SessionPool> {
    return this.enqueue(async () => {
      const pieces = await this.rows.getAll();
      const pool = restorePool(pieces, this.serializer);
      this.learn(pieces);
      this.behind.clear();
      for (const [slice, value] of Object.entries(pool)) this.stored.set(slice, hashesIn(value));
      return pool;
    });
  }

  /** The stored session as plain records: none of them comes to life, and those that are damaged are missing. */
  read(): Promise<SessionPool> {
    return this.enqueue(async () => {
      // Whoever reads them may have them removed next: a phone that has not answered is asked once more.
      const pieces = await this.rows
        .getAll()
        .catch((error: unknown) => (error === NO_ANSWER ? this.rows.getAll() : this.readOneByOne()));
      const readable = pieces.filter(({ path, data }) => path === PieceKind.ROOT || isModel(data));
      return restorePool(readable, { inject: (record) => record });
    });
  }

  /** A row that the phone cannot read, as it is too large, costs only itself. */
  private async readOneByOne(): Promise<Stored<SessionPiece>[]> {
    const pieces: Stored<SessionPiece>[] = [];
    for (const hash of await this.rows.getHashes()) {
      const piece = await this.rows.get(hash).catch((error: unknown) => {
        if (error === NO_ANSWER) throw error;
      });
      if (piece) pieces.push(piece);
    }
    return pieces;
  }

  private enqueue<T>(work: () => Promise<T>): Promise<T> {
    const result = this.queue.then(work);
    this.queue = result.catch(() => undefined); // The caller is told; the next in the queue has nothing to do with it.
    return result;
  }

  private enqueueWrite(slice: string, write: () => Promise<void>): Promise<void> {
    return this.enqueue(async () => {
      this.waitingSaves.delete(slice); // whoever comes now has missed it, also when it fails
      try {
        await this.change(async () => {
          await this.prepare();
          await write();
        });
        this.behind.delete(slice);
      } catch (error) {
        if (!isMistake(error)) this.behind.add(slice);
        throw error;
      }
      await this.catchUp();
    });
  }

  /** What an earlier start has left is changed, not doubled. */
  private async prepare(): Promise<void> {
    // New rows among the old ones would be restored together.
    if (this.areRowsOld) await this.removeAll();
    if (!this.areRowsKnown) this.learn(await this.rows.getAll());
  }

  private async catchUp(): Promise<void> {
    try {
      for (const slice of this.behind) {
        const value = this.session.get()[slice];
        await this.change(() => (value === undefined ? this.removeSlice(slice) : this.writeSlice(slice, value)));
        this.behind.delete(slice);
      }
    } catch {
      // There is still too little room, or no answer: they stay behind.
    }
  }

  /** Each change in the queue would wait as long as the first one that gets no answer. */
  private async change(work: () => Promise<void>): Promise<void> {
    if (this.isSilent) throw NO_ANSWER;
    try {
      await work();
    } catch (error) {
      if (error === NO_ANSWER) void this.awaitAnswer();
      throw error;
    }
  }

  private async awaitAnswer(): Promise<void> {
    this.isSilent = true;
    await untilAnswered(() => this.rows.getSize()).catch(() => undefined); // a failure is an answer, too
    this.isSilent = false;
    await this.enqueue(async () => {
      await this.change(() => this.prepare());
      await this.catchUp();
    }).catch(() => undefined); // The next write tries again.
  }

  private learn(pieces: Stored<SessionPiece>[]): void {
    this.stored.clear();
    this.owners.clear();
    this.roots.clear();
    for (const piece of pieces) {
      if (piece.path === PieceKind.ROOT) this.roots.set(piece.type, rootOf(piece));
      else this.owners.set(piece.$s.h, piece.type);
    }
    this.areRowsKnown = true;
  }

  private async writeSlice(slice: string, value: unknown): Promise<void> {
    this.stored.set(slice, new Set());
    const { root, models } = await this.removeCircularRefs(value, slice);
    await this.addModels(slice, models);

    const piece = new SessionPiece({ type: slice, path: PieceKind.ROOT, data: root });
    piece.$s.h = this.roots.get(slice)?.hash ?? piece.$s.h;
    await this.rows.addOrUpdateBatch([piece]);
    this.roots.set(slice, rootOf(piece));
    await this.removeUnused(slice);
  }

  private async writePath(slice: string, path: string, value: unknown): Promise<void> {
    const part = valueAt(value, path);
    // Whoever names a model wants it written, also when it is stored already.
    if (isModel(part)) this.storedBy(slice).delete(part.$s.h);
    const owner = modelOnTheWay(value, path);
    if (owner && this.storedBy(slice).has(owner.model.$s.h)) return this.writeModel(slice, owner.model, false);
    if (owner) return this.writePath(slice, owner.path, value);

    const known = this.roots.get(slice);
    const root = known && (await this.rows.get(known.hash));
    if (!root) return;
    const { root: form, models } = containsModelDeep(part)
      ? await this.removeCircularRefs({ part }, slice)
      : { root: { part: serialisableCopy(part) }, models: [] };
    await this.addModels(slice, models);

    const data = (root.data ??= {}) as Fields;
    if (part === undefined) removeAt(data, path);
    else setAt(data, path, (form as Fields)['part']);
    await this.rows.update(root);
  }

  private async writeModel(slice: string, model: Identified, shallow: boolean): Promise<void> {
    if (!isModel(model)) throw new MalformedException('Not a model');
    const hash = model.$s.h;
    if (!this.storedBy(slice).has(hash)) throw new NotFound(`Model not found: ${hash}`);

    const root = this.roots.get(slice);
    const piece = await this.rows.get(root?.model === hash ? root.hash : hash);
    if (!piece) return;
    if (shallow) {
      applyShallow(piece.data as Fields, model);
    } else {
      const form = await this.removeCircularRefs(model, slice);
      await this.addModels(slice, form.models);
      piece.data = form.root;
    }
    await this.rows.update(piece);
  }

  private async addModels(slice: string, models: Fields[]): Promise<void> {
    const batches = chunk(models, ROWS_PER_STATEMENT);
    try {
      while (batches.length) {
        const pieces = batches[0].map((data) => {
          const piece = new SessionPiece({ type: slice, path: PieceKind.MODEL, data });
          piece.$s.h = (data as unknown as Identified).$s.h;
          return piece;
        });
        await this.rows.addOrUpdateBatch(pieces);
        for (const { $s } of pieces) if (!this.owners.has($s.h)) this.owners.set($s.h, slice);
        batches.shift();
      }
    } catch (error) {
      // What did not get there must be written by the next one who holds it.
      for (const model of batches.flat()) this.storedBy(slice).delete((model as unknown as Identified).$s.h);
      throw error;
    }
  }

  private async removeSlice(slice: string): Promise<void> {
    const root = this.roots.get(slice);
    if (root) await this.rows.delete(root.hash);
    this.roots.delete(slice);
    this.stored.delete(slice);
    await this.removeUnused(slice);
  }

  private async removeAll(): Promise<void> {
    await this.rows.truncate();
    this.learn([]);
    this.areRowsOld = false;
    if (!this.endings) this.times.forgetLeftover();
  }

  /** Removes the models that the slice has stored and no slice needs any more. */
  private async removeUnused(slice: string): Promise<void> {
    const held = [...this.stored.values()];
    const isUnused = (hash: string) => !held.some((hashes) => hashes.has(hash));
    const unused = [...this.owners].filter(([hash, owner]) => owner === slice && isUnused(hash));
    for (const rows of chunk(unused, HASHES_PER_STATEMENT)) {
      const hashes = rows.map(([hash]) => hash);
      await this.rows.delete(new QueryFilter({ where: { hash: { [QueryFilterOp.IN]: hashes } } }));
      for (const hash of hashes) this.owners.delete(hash);
    }
  }

  private removeCircularRefs(value: unknown, slice: string): Promise<StoredForm> {
    return storedForm(value, this.storedBy(slice), (typeId) => this.defaults.of(typeId));
  }

  private storedBy(slice: string): Set<string> {
    let hashes = this.stored.get(slice);
    if (!hashes) this.stored.set(slice, (hashes = new Set()));
    return hashes;
  }
}

function rootOf({ $s, data }: Stored<SessionPiece>): Root {
  return { hash: $s.h, model: isModel(data) ? data.$s.h : undefined };
}

/** A path may lead through models, which have rows of their own: the change belongs to the last one. */
function modelOnTheWay(value: unknown, path: string): { model: Identified; path: string } | undefined {
  const steps = path.split('.');
  for (let length = steps.length - 1; length > 0; length--) {
    const way = steps.slice(0, length).join('.');
    const model = valueAt(value, way);
    if (isModel(model)) return { model, path: way };
  }
  return undefined;
}

/** Takes over the model's own values. Lists and records that hold other models keep their stored form. */
function applyShallow(record: Fields, model: Identified): void {
  for (const [key, field] of Object.entries(model)) {
    if (key === '$s') continue;
    if (isModel(field)) record[key] = linkTo(field);
    else if (!containsModelDeep(field)) record[key] = serialisableCopy(field as unknown);
  }
}

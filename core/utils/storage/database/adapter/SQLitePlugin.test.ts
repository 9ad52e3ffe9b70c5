import { TestBed } from '@angular/core/testing';
import type { Database } from '@sqlite.org/sqlite-wasm';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionPiece } from 'core/utils/storage/session/SessionPiece';
import { SQLitePlugin } from 'core/utils/storage/database/adapter/SQLitePlugin';
import { loadSQLite } from 'core/utils/storage/database/adapter/loadSQLite';
import { testStorage } from 'core/utils/storage/testing/storage';

type Callback = (answer?: unknown) => void;

/** The phone's side: it answers later, from callbacks. */
class PhoneDatabase {
  constructor(private readonly database: Database) {}

  executeSql(sql: string, bind: string[], ok: Callback, err: Callback): void {
    setTimeout(() => {
      try {
        const rows = this.database.exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' });
        ok({ rows: { length: rows.length, item: (index: number) => rows[index] }, rowsAffected: 0 });
      } catch (error) {
        err({ message: (error as Error).message });
      }
    });
  }

  close(ok: Callback): void {
    ok();
  }
}

describe('the databases of a phone', () => {
  const opened: unknown[] = [];
  let isSilent: boolean;

  beforeEach(async () => {
    const { oo1 } = await loadSQLite();
    opened.length = 0;
    isSilent = false;
    Object.assign(window, {
      cordova: {},
      sqlitePlugin: {
        openDatabase: (options: unknown, ok: Callback) => {
          opened.push(options);
          const database = new PhoneDatabase(new oo1.DB(':memory:'));
          if (!isSilent) setTimeout(() => ok(database));
          return database;
        },
      },
    });
    TestBed.configureTestingModule({ providers: testStorage() });
  });

  afterEach(() => {
    delete window.cordova;
    delete (window as { sqlitePlugin?: unknown }).sqlitePlugin;
  });

  it('are opened when the phone is ready, and keep what was written before', async () => {
    const rows = TestBed.inject(SessionIndexedStorage);
    const piece = new SessionPiece({ type: 'zone', data: { name: 'Gate' } });
    const added = rows.add(piece);
    await Promise.resolve();
    expect(opened).toEqual([]);

    document.dispatchEvent(new Event('deviceready'));
    await added;
    expect(opened).toEqual([{ name: 'app.db', location: 'default' }]);
    expect(await rows.get(piece)).toMatchObject({ type: 'zone', data: { name: 'Gate' } });
    expect(await rows.getSize()).toBe(1);
    const failure = await rows.add(piece).catch((error: unknown) => error);
    expect(failure).toBeInstanceOf(Error);
    expect(String(failure)).toContain('UNIQUE constraint failed');
  });

  it('are given up when the phone does not answer, and opened anew for the next who needs them', async () => {
    vi.useFakeTimers();
    try {
      isSilent = true;
      const rows = TestBed.inject(SessionIndexedStorage);
      document.dispatchEvent(new Event('deviceready'));
      const unanswered = expect(rows.getSize()).rejects.toBe(NO_ANSWER);
      await vi.advanceTimersByTimeAsync(10_000);
      await unanswered;

      isSilent = false;
      const size = rows.getSize();
      await vi.advanceTimersByTimeAsync(100);
      expect(await size).toBe(0);
    } finally {
      vi.useRealTimers();
    }
  });

  it('give up a statement 20 s after the answer to the one before it, and at once when a later one is answered', async () => {
    const answers = new Map<string, () => void>();
    const executeSql = (sql: string, _values: unknown, ok: Callback) => answers.set(sql, () => ok({ rows: [] }));
    const openDatabase = (_options: unknown, ok: Callback) => ok({ executeSql });
    Object.assign(window, { sqlitePlugin: { openDatabase } });
    const databases = TestBed.inject(SQLitePlugin);
    document.dispatchEvent(new Event('deviceready'));
    const engine = await databases.open('app');
    vi.useFakeTimers();
    try {
      const outcomes: string[] = [];
      for (const name of ['long', 'waiting', 'silent', 'later']) {
        engine.run(name, []).then(
          () => outcomes.push(`${name} done`),
          (failure) => outcomes.push(`${name} ${failure}`),
        );
      }
      const answer = async (name: string, afterMs: number) => {
        await vi.advanceTimersByTimeAsync(afterMs);
        answers.get(name)!();
      };
      await answer('long', 15_000);
      await answer('waiting', 15_000);
      await answer('later', 15_000);
      await vi.advanceTimersByTimeAsync(5000);
      expect(outcomes).toEqual(['long done', 'waiting done', 'later done', `silent ${NO_ANSWER}`]);
    } finally {
      vi.useRealTimers();
    }
  });
});

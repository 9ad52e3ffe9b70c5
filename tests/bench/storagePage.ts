/*
 * Gives the page a function that measures how many log entries are written per second, one by one
 * and in batches, and how long a session takes to save and to load. Each part gets its services
 * from a new injector, so that the loading cannot use what the saving service still has in memory.
 * The compiler is imported first, because Angular classes that were not compiled ahead need it at
 * run time.
 */
import '@angular/compiler';
import { Injector, NgZone, ɵINJECTOR_SCOPE, ɵNoopNgZone } from '@angular/core';
import { Case } from 'core/module/cases/Case';
import { CaseJob } from 'core/module/cases/CaseJob';
import { LogEntry } from 'core/utils/log/LogEntry';
import { LogIndexStorage, defineLogStore } from 'core/utils/log/LogIndexStorage';
import { registerModels } from 'core/utils/model/modelRegistry';
import { useInjector } from 'core/utils/service';
import { SessionPiece } from 'core/utils/storage/session/SessionPiece';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';

// Runs in a page of the simulated phone, because only there records are really written to a disk.

const ROWS = 1000;
const ROWS_PER_BATCH = 50;
const MODELS = 2000;
const NOTES = 'Back door of the warehouse found open, locked it and told the shift leader. '.repeat(3);

export interface StorageTimes {
  recordsPerSecond: number;
  recordsPerSecondInBatches: number;
  saveMs: number;
  restoreMs: number;
}

declare global {
  interface Window {
    measureStorage: () => Promise<StorageTimes>;
  }
}

window.measureStorage = async () => {
  defineLogStore();
  registerModels({ Case, CaseJob, LogEntry, SessionPiece });
  const oneByOne = await writeRecords(async (store, entries) => {
    for (const entry of entries) await store.add(entry);
  });
  const inBatches = await writeRecords(async (store, entries) => {
    // 1,000 entries make 20 batches, the last from 950 to 999; each is awaited before the next
    // begins.
    for (let i = 0; i < entries.length; i += ROWS_PER_BATCH) await store.addBatch(entries.slice(i, i + ROWS_PER_BATCH));
  });

  const incident = new Case({ name: NOTES });
  // 1,999 jobs and the incident make 2,000 models, and all jobs refer to the same incident.
  const jobs = Array.from({ length: MODELS - 1 }, (_, id) => new CaseJob({ id, case: incident, description: NOTES }));
  const saving = startApp().get(SessionSerializer);
  // Asked before the clock starts, so that what the service does at its first use is not counted
  // as saving; the same goes for the loading below.
  await saving.hasSession();
  const saveMs = await timed(() => saving.save('cases', { incident, jobs }));
  const restoring = startApp().get(SessionSerializer);
  await restoring.hasSession();
  const restoreMs = await timed(() => restoring.load());

  return { recordsPerSecond: oneByOne, recordsPerSecondInBatches: inBatches, saveMs, restoreMs };
};

/** The storage of the app as after its start: it knows nothing of what it has written before. */
function startApp(): Injector {
  // The scope lets the injector create services provided in root without having them listed here.
  const injector = Injector.create({
    providers: [
      { provide: ɵINJECTOR_SCOPE, useValue: 'root' },
      { provide: NgZone, useClass: ɵNoopNgZone },
      ...testStorage(),
    ],
  });
  useInjector(injector);
  return injector;
}

async function writeRecords(write: (store: LogIndexStorage, entries: LogEntry[]) => Promise<void>): Promise<number> {
  const store = startApp().get(LogIndexStorage);
  await store.truncate();
  const entries = Array.from({ length: ROWS }, () => new LogEntry({ log: NOTES }));
  // Only the writing is timed, not the emptying of the store or the making of the entries: 1,000
  // entries in 250 ms give 4,000 per second.
  return (ROWS / (await timed(() => write(store, entries)))) * 1000;
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

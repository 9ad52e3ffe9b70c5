/*
 * Carries out database orders in a worker, strictly one after another, and answers each with a
 * message that bears the order's id. The queue begins with `startIfUsed`, so the first order waits
 * until that has ended, well or badly.
 */
import { Databases } from 'phone/database/Databases';
import type { Order, Outcome, Reply } from 'phone/database/messages';

const databases = new Databases(self.name, new URL('../sqlite3.wasm', self.location.href).href);
const NOTHING: Outcome = { rows: [], rowsAffected: 0 };
// Whoever opens a database is told when this fails.
let queue: Promise<unknown> = databases.startIfUsed().catch(() => undefined);

self.onmessage = ({ data }: MessageEvent<{ id: number; order: Order }>) => {
  // `carryOut` turns a failed order into an error reply. If the failure rejected the queue
  // instead, all later orders would be skipped and never answered.
  queue = queue.then(() => carryOut(data.id, data.order));
};

async function carryOut(id: number, order: Order): Promise<void> {
  let reply: Reply;
  try {
    reply = { id, outcome: await obey(order) };
  } catch (error) {
    reply = { id, error: { message: error instanceof Error ? error.message : String(error) } };
  }
  self.postMessage(reply);
}

async function obey(order: Order): Promise<Outcome> {
  switch (order.kind) {
    case 'run':
      return databases.run(order.database, order.sql, order.values);
    case 'open':
      await databases.openDatabase(order.database);
      return NOTHING;
    case 'close':
      databases.closeDatabase(order.database);
      return NOTHING;
    case 'delete':
      await databases.delete(order.database);
      return NOTHING;
    case 'fill':
      databases.isStorageFull = order.isFull;
      return NOTHING;
  }
}

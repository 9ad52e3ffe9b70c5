import { listen } from 'phone/bridge/browser';
import type { Order, Outcome, Reply } from 'phone/database/messages';

interface Waiting {
  resolve: (outcome: Outcome) => void;
  reject: (error: { message: string }) => void;
}

/** SQLite works in a thread of its own, which takes the orders of the page one after the other. */
export class DatabaseThread {
  private worker?: Worker;
  private lastId = 0;
  private readonly waiting = new Map<number, Waiting>();

  constructor(private readonly phone: string) {}

  /** A phone has its databases at hand before any app starts. */
  start(): void {
    this.worker ??= this.create();
  }

  order(order: Order): Promise<Outcome> {
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject });
      (this.worker ??= this.create()).postMessage({ id, order });
    });
  }

  private create(): Worker {
    const worker = new Worker('assets/phone/sqliteWorker.js', { name: this.phone });
    listen<MessageEvent<Reply>>(worker, 'message', ({ data }) => this.settle(data));
    listen<ErrorEvent>(worker, 'error', ({ message }) => {
      for (const id of [...this.waiting.keys()]) this.settle({ id, error: { message: message || 'SQLite ended' } });
    });
    return worker;
  }

  private settle({ id, outcome, error }: Reply): void {
    const waiting = this.waiting.get(id);
    this.waiting.delete(id);
    if (error) waiting?.reject(error);
    else waiting?.resolve(outcome!);
  }
}

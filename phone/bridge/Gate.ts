import { later } from 'phone/bridge/browser';

/** Lets calls into the page, or keeps them back until it opens again; then they come in their order. */
export class Gate {
  isOpen = true;
  private readonly waiting = new Map<unknown, () => void>();

  /** Nothing has to wait here. */
  get isFree(): boolean {
    return this.isOpen && !this.waiting.size;
  }

  /** Of several works with the same name only the first one waits. */
  pass(work: () => void, name: unknown = Symbol()): void {
    if (this.isFree) work();
    else if (!this.waiting.has(name)) this.waiting.set(name, work);
  }

  /** The work with this name is no longer wanted. */
  forget(name: unknown): void {
    this.waiting.delete(name);
  }

  open(): void {
    if (this.isOpen) return;
    this.isOpen = true;
    later(() => this.letNextPass());
  }

  close(): void {
    this.isOpen = false;
  }

  /** The page has gone, with all that waited for it; the next one finds the gate open. */
  reset(): void {
    this.waiting.clear();
    this.isOpen = true;
  }

  /** Closes for good. */
  lock(): void {
    this.close();
    this.open = () => undefined;
  }

  private letNextPass(): void {
    if (!this.isOpen) return;
    for (const [name, work] of this.waiting) {
      later(() => this.letNextPass()); // first, for the work may throw
      this.waiting.delete(name);
      return work();
    }
  }
}

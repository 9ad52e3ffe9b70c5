import { isEqual } from 'es-toolkit';
import { NoUserSession } from 'core/utils/errors/$error';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { optionalService, service } from 'core/utils/service';
import { LOG } from 'core/utils/tokens/LOG';

/** The arguments before the canceller, which comes last. */
type ArgumentsOf<Method> = Method extends (...args: infer All) => unknown
  ? Required<All> extends [...infer A, unknown]
    ? A
    : never
  : never;
type ResultOf<Method> = Method extends (...args: never[]) => infer R ? Awaited<R> : never;

interface RunningCall {
  login: number;
  args: unknown[];
  request: Promise<unknown>;
  cancel: () => void;
}

/**
 * Base of the classes that load and change the records of one feature. Its calls can be cancelled, and who asks for
 * what is already on its way joins that call:
 *
 *     list(): Promise<Tour[]> {
 *       return this.makeCancellable(this.broker, 'list', (records) => records.map((record) => new Tour(record)));
 *     }
 */
export abstract class DAO {
  /** By method name, the newest last. */
  private readonly running = new Map<string, RunningCall[]>();
  /** By name, how many loads have begun, and which of them is stored. */
  private readonly loads = new Map<string, { begun: number; stored: number }>();

  /** Ends all calls of this method, or only those that begin with these arguments. */
  cancel(method: string, ...args: unknown[]): void {
    const calls = this.running.get(method)?.filter((call) => isEqual(call.args.slice(0, args.length), args));
    if (!calls?.length) return;
    for (const call of calls) this.remove(method, call);
    optionalService(LOG)?.info(`Cancelling request: ${method}`);
  }

  /** The newest call of this method that is still on its way. */
  getRunning<T = unknown>(method: string): Promise<T> | undefined {
    return this.running.get(method)?.at(-1)?.request as Promise<T> | undefined;
  }

  /**
   * Calls a method of the target with the arguments and, as the last one, a canceller for its request. `process` makes of
   * the result what the caller gets; it is given the same arguments.
   */
  protected makeCancellable<T extends object, K extends keyof T & string, R = ResultOf<T[K]>>(
    target: T,
    method: K,
    process?: ((result: ResultOf<T[K]>, ...args: ArgumentsOf<T[K]>) => R | PromiseLike<R>) | null,
    ...args: ArgumentsOf<T[K]>
  ): Promise<R> {
    const calls = this.running.get(method) ?? [];
    const login = service(CurrentLogin).id;
    const same = calls.find((call) => call.login === login && isEqual(call.args, args));
    if (same) return same.request as Promise<R>;

    let cancel!: () => void;
    const canceller = new Promise<void>((resolve) => (cancel = resolve));
    const start = async (): Promise<R> => {
      const begin = target[method] as (...args: unknown[]) => Promise<ResultOf<T[K]>>;
      const result = await begin.call(target, ...args, canceller);
      return process ? process(result, ...args) : (result as R);
    };
    const call: RunningCall = { login, args, cancel, request: Promise.resolve() };
    this.running.set(method, [...calls, call]);
    const request = start().finally(() => this.remove(method, call));
    call.request = request;
    return request;
  }

  /**
   * Loads something and hands it over to be stored. Of overlapping loads of one name the one begun last stays: an older
   * answer that comes later changes nothing. `UnsentChanges` shows it at work.
   */
  protected loadLatest<T>(name: string, load: () => PromiseLike<T>, store: (loaded: T) => void): Promise<void> {
    const login = service(CurrentLogin).id;
    const loads = this.loads.get(name) ?? { begun: 0, stored: 0 };
    this.loads.set(name, loads);
    const number = ++loads.begun;
    return service(UnsentChanges).duringLoad(async () => {
      const loaded = await load();
      // Somebody else may hold the phone by now.
      if (login !== service(CurrentLogin).id) throw new NoUserSession();
      if (number < loads.stored) return;
      loads.stored = number;
      store(loaded);
    });
  }

  private remove(method: string, ended: RunningCall): void {
    const others = this.running.get(method)?.filter((call) => call !== ended) ?? [];
    if (others.length) this.running.set(method, others);
    else this.running.delete(method);
    ended.cancel();
  }
}

import { service } from 'core/utils/service';
import type { RequestRows } from 'core/utils/sync/RequestRows';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';
import { Time } from 'core/utils/time/Time';

type DebugObject = { inject?: unknown; printRequestStorage?: () => Promise<void> };

/** Lets a developer print the queue from the console, once the developer tools are there. */
export async function printRequestStorage({ store, replies }: RequestRows): Promise<void> {
  try {
    await service(Time).waitToLoad(globalThis, '$debug.inject');
  } catch {
    return; // no developer tools on this page
  }
  (globalThis as { $debug?: DebugObject }).$debug!.printRequestStorage = async () => {
    console.log('Requests:\n', withoutSecrets(await store.getAll()));
    console.log('Responses:\n', withoutSecrets(await replies.getAll()));
  };
}

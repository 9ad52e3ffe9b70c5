import { service } from 'core/utils/service';
import { CircularJSON } from 'core/utils/storage/database/adapter/CircularJSON';
import { Serializer } from 'core/utils/storage/Serializer';
import { restorePool } from 'core/utils/storage/session/restorePool';
import { Session } from 'core/utils/storage/session/Session';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { withoutSecrets } from 'core/utils/sync/withoutSecrets';

// For the console, where a colleague may look over one's shoulder: nothing with which somebody could log in.

export function printLocalStorage(): void {
  for (const [key, text] of Object.entries(localStorage) as [string, string][]) {
    console.log(`${key}\n`, withoutSecrets(readRecord(text)));
  }
}

export function printSession(): void {
  const slices = withoutSecrets(service(Session).get()) as Record<string, unknown>;
  for (const [name, slice] of Object.entries(slices)) console.log(`${name}\n`, slice);
}

export async function printSessionStorage(): Promise<void> {
  const rows = await service(SessionIndexedStorage).getAll();
  console.log('Database:\n', withoutSecrets(rows));
  console.log('Session:\n', withoutSecrets(service(Session).get()));
  console.log('Reconstructed from DB:\n', withoutSecrets(restorePool(rows, service(Serializer))));
}

/** The start-up manifest is plain JSON, and other scripts may have records of their own. */
function readRecord(text: string): unknown {
  for (const parse of [CircularJSON.parse, JSON.parse]) {
    try {
      return parse(text) as unknown;
    } catch {
      // Then it has another form.
    }
  }
  return text;
}

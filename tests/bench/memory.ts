import type { CDPSession, Page } from 'playwright-core';

/** The screen that was left goes after its movement, and what held it a moment later. */
const SETTLE_MS = 2000;

/** Machine code that the browser makes as it goes, and what it notes for its developer tools. */
const OF_THE_BROWSER = ['code', 'native', 'synthetic'];

/** What the page still holds after a collection, also nodes that have left it. */
export async function heldNodes(page: Page, developerTools: CDPSession): Promise<number> {
  await page.waitForTimeout(SETTLE_MS);
  await developerTools.send('Runtime.discardConsoleEntries'); // the browser keeps all that was ever printed
  await developerTools.send('HeapProfiler.collectGarbage');
  return (await developerTools.send('Memory.getDOMCounters')).nodes;
}

interface Snapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/** The bytes of all objects, texts and functions that the app still holds. */
export async function heldBytes(developerTools: CDPSession): Promise<number> {
  const chunks: string[] = [];
  const take = ({ chunk }: { chunk: string }) => void chunks.push(chunk);
  developerTools.on('HeapProfiler.addHeapSnapshotChunk', take);
  await developerTools.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false });
  developerTools.off('HeapProfiler.addHeapSnapshotChunk', take);

  const { snapshot, nodes } = JSON.parse(chunks.join('')) as Snapshot;
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')];
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!OF_THE_BROWSER.includes(types[0][nodes[node + type]])) bytes += nodes[node + size];
  }
  return bytes;
}

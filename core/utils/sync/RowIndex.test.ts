import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import { RowIndex } from 'core/utils/sync/RowIndex';

const rowOf = (priority: number) => new QueuedRow(new HTTPRequest({ options: new HTTPReqOptions({ priority }) }));

it('A request that has left the queue is not taken off the count a second time', () => {
  const index = new RowIndex();
  const [sent, alarm] = [rowOf(40), rowOf(50)];
  index.add(sent);
  index.remove(sent);
  // A newer sign of life replaces it in the moment in which it arrives.
  sent.isSettled = true;
  index.noteChange(sent);
  index.add(alarm);
  expect([...index.count().values()].reduce((sum, count) => sum + count)).toBe(1);
});

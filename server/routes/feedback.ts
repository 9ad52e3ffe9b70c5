import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import type { Route } from 'server/http/Route';

export const feedbackRoutes: Route[] = [{ method: 'POST', path: 'feedbacks', open: true, handle: takeFeedback }];

function takeFeedback({ company, userOrNull, body, files, time }: Call): { createId: number } {
  const id = company.createId();
  company.feedbacks.push({
    id,
    userId: userOrNull?.id ?? null,
    time,
    message: body.text('message') ?? '',
    automatic: body.flag('automatic'),
    uuid: new Fields(body.record('device') ?? {}).text('uuid') ?? '',
    log: files.find((file) => file.field === 'log'),
  });
  return { createId: id };
}

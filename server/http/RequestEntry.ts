import type { Call } from 'server/http/Call';

/** A request that has arrived, for tests that count and people who look. */
export interface RequestEntry {
  time: string;
  /** When it happened on the phone: the time of arrival less the body's `timeOffset`. */
  eventTime: string;
  method: string;
  /** Below `/api/`, without its query. */
  route: string;
  query: Record<string, unknown>;
  /** Without secrets. */
  body: Record<string, unknown>;
  files: { field: string; name: string; size: number }[];
  /** Name of the user; null when nobody is logged in. */
  user: string | null;
  /** Of the envelope: 100 done, 300 refused; null as long as the work is not done. */
  status: number | null;
  /** The refusal, or the kind of the failure on command. */
  error?: string;
}

/** Whoever knows one of these can log in as somebody else. */
const SECRETS = ['password', 'tag_id', 'authCardTagId', 'token'];

function withoutSecrets(call: Call, fields: Record<string, unknown>, secrets: string[]): Record<string, unknown> {
  const cards = call.company.users.map((user) => user.authCardTagId);
  const isSecret = (name: string, value: unknown) => secrets.includes(name) || cards.includes(String(value));
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [name, value && isSecret(name, value) ? '***' : value]),
  );
}

export function requestEntry(call: Call): RequestEntry {
  const { method, route } = call;
  return {
    time: new Date(call.arrived).toISOString(),
    eventTime: call.time,
    method,
    route,
    query: withoutSecrets(call, call.query.all, ['tagId']),
    body: withoutSecrets(call, call.body.all, SECRETS),
    files: call.files.map(({ field, name, content }) => ({ field, name, size: content.length })),
    user: call.userOrNull?.username ?? null,
    status: null,
  };
}

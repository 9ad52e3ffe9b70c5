import { isDefined } from 'core/utils/helpers/lists';

/** The frame of every reply of the server. */
export interface Envelope<T = unknown> {
  /** 100 ok, 200 warning, 300 error. */
  status: number;
  result: T;
  /** A `code` that is not null marks the reply as a refusal; `msg` names it. */
  error?: { code?: unknown; msg?: string | null; additional?: unknown } | null;
}

/** Whether the server itself has answered. Gateways speak JSON too, and a hotel's network sends its login page. */
export function isEnvelope(body: unknown): body is Envelope {
  return typeof (body as Partial<Envelope> | null | undefined)?.status === 'number';
}

/** Why the server refuses what it was asked; nothing when it does not. */
export function refusalIn(body: unknown): Envelope['error'] | undefined {
  const error = isEnvelope(body) ? body.error : undefined;
  return isDefined(error?.code) ? error : undefined;
}

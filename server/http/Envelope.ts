import { Refusal } from 'server/http/Refusal';

/** The frame of every answer. A refusal, too, is answered with HTTP 200. */
export interface Envelope {
  status: 100 | 200 | 300;
  result: unknown;
  error: { code: number | null; msg: string | null; additional?: unknown };
}

export function success(result: unknown): Envelope {
  return { status: 100, result: result ?? null, error: { code: null, msg: null } };
}

export function refused({ code, additional }: Refusal): Envelope {
  return { status: 300, result: null, error: { code: 1, msg: code, additional } };
}

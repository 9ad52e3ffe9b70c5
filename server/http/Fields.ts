import { Refusal } from 'server/http/Refusal';

/** The fields of a body or query. Those of an upload are all texts, so each is read as what the route needs. */
export class Fields {
  constructor(readonly all: Record<string, unknown>) {}

  text(name: string): string | undefined {
    const value = this.all[name];
    if (value === undefined || value === null) return undefined;
    if (typeof value === 'string') return value;
    if (typeof value === 'number' || typeof value === 'boolean') return String(value);
    throw new Refusal('INVALID_REQUEST', name);
  }

  number(name: string): number | undefined {
    const value = this.all[name];
    if (value === undefined || value === null || value === '') return undefined;
    const number = Number(value);
    if (Number.isNaN(number)) throw new Refusal('INVALID_REQUEST', name);
    return number;
  }

  /** Ids: a list, or one alone. */
  numbers(name: string): number[] {
    const value = this.all[name];
    const numbers = (Array.isArray(value) ? value : [Fields.needed(name, value)]).map(Number);
    if (numbers.some(Number.isNaN)) throw new Refusal('INVALID_REQUEST', name);
    return numbers;
  }

  flag(name: string): boolean {
    return this.all[name] === true || this.all[name] === 'true';
  }

  /** A nested record; in an upload it comes as JSON text. */
  record(name: string): Record<string, unknown> | undefined {
    const value = this.all[name];
    if (value === undefined || value === null) return undefined;
    const record: unknown = typeof value === 'string' ? parsed(value) : value;
    if (!isRecord(record)) throw new Refusal('INVALID_REQUEST', name);
    return record;
  }

  /** For what a request can't do without: `needed('message', body.text('message'))`. */
  static needed<T>(name: string, value: T | undefined): T {
    if (value === undefined) throw new Refusal('INVALID_REQUEST', name);
    return value;
  }
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Nothing when the text is no JSON. */
function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

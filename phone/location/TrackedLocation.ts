import type { Coordinates } from 'phone/location/Receiver';

/** A position as the background service reports and keeps it. */
export interface TrackedLocation {
  coords: Coordinates;
  /** UTC, as text. */
  timestamp: string;
  /** Metres since the start of the service. */
  odometer: number;
  is_moving: boolean;
  activity: { type: string; confidence: number };
  /** The level is a share of 1. */
  battery: { is_charging: boolean; level: number };
}

/**
 * Fills a template: `{{latitude}}` and the other coordinates, and what else the record has by its path, such as
 * `{{activity.type}}`. Without a template the whole record is the text.
 */
export function render(template: unknown, { coords, ...rest }: TrackedLocation): string {
  const fields: Record<string, unknown> = { ...coords, ...rest };
  if (typeof template !== 'string') return JSON.stringify(fields);
  return template.replace(/\{\{([\w.]+)\}\}/g, (_, path: string) => {
    const value = path
      .split('.')
      .reduce<unknown>((owner, name) => (owner as typeof fields | undefined)?.[name], fields);
    return typeof value === 'string' ? value : JSON.stringify(value ?? null);
  });
}

import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/**
 * Names what a request belongs to: `matter('walk', 7)`. As long as the server's id is still to come, the request that
 * brings it stands for it.
 */
export function matter(kind: string, id: number | undefined, spot?: TicketLineSpot): string {
  return `${kind} ${id ?? spot?.ticket?.$reqId}`;
}

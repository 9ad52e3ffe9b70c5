import { InjectionToken } from '@angular/core';

/** What the phone can ask for. */
export type EventType = 'memo' | 'alarm' | 'case';

/** Something that has happened for the user: "alarm:confirmed", "CASE::ASSIGNED", "MEMO::NEW" and the like. */
export interface ServerEvent {
  event: string;
  data: unknown;
}

/** The request that stays open until something happens. */
export interface EventSource {
  poll(types: EventType[]): Promise<ServerEvent[]>;
  cancel(method: 'poll'): void;
}

export const SERVER_EVENTS = new InjectionToken<EventSource>('server events');

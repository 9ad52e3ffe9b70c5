import type { Position } from 'core/utils/geolocation/Position';

/** A position in the body of a request. */
export type SentPosition = Pick<Position, 'latitude' | 'longitude' | 'accuracy' | 'heading' | 'speed' | 'altitude'> & {
  /** Its age in ms when it was attached. */
  offset: number;
};

export function sentForm(position: Position): SentPosition {
  const { latitude, longitude, accuracy, heading, speed, altitude, recordedTimestamp = 0 } = position;
  return { latitude, longitude, accuracy, heading, speed, altitude, offset: Date.now() - recordedTimestamp };
}

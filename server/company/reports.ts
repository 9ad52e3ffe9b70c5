import type { Upload } from 'server/http/Upload';

/** What phones report on their own or on a user's behalf. Empty at the start, kept so that tests can look. */

export interface Position {
  userId: number;
  time: string;
  latitude: number;
  longitude: number;
  accuracy?: number;
  altitude?: number;
  heading?: number;
  speed?: number;
}

export interface Scan {
  id: number;
  userId: number;
  checkpointId: number;
  time: string;
  position?: Record<string, unknown>;
}

/** What the control centre has on its screen. */
export interface Alarm {
  id: number;
  userId: number;
  time: string;
  /** `time`: the server has not heard of the guard for too long. */
  kind: 'manual' | 'test' | 'time';
}

export interface Feedback {
  id: number;
  /** Null when it came from the login screen. */
  userId: number | null;
  time: string;
  message: string;
  automatic: boolean;
  uuid: string;
  log?: Upload;
}

export interface DeviceStatus {
  uuid: string;
  time: string;
  /** In percent. */
  battery?: number;
  gpsActive: boolean;
  nfcActive: boolean;
}

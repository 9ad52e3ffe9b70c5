import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** `interval` is what the server sent, in seconds. */
export interface TrackingSettings {
  /** How often the position is tracked; not set when it is not. */
  intervalInMs?: number;
  active?: boolean;
  interval?: number;
}

/** What the server has set for this phone. */
export class DeviceSettings extends Model {
  gps: TrackingSettings = { intervalInMs: undefined };
  /** Nothing without lone-worker alarms. */
  alarmprofile?: AlarmProfile;
  isAdmin?: boolean;
  hasFormsModule?: boolean;
  /** The server wants the log. */
  feedbackRequested?: boolean;

  constructor(parameters?: Partial<DeviceSettings>, serialized?: boolean) {
    super(SerializerMapping.DeviceSettings);
    this.construct(parameters, serialized);
  }
}

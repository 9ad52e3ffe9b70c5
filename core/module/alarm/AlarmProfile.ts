import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

interface AlarmTimes {
  /** An alarm of this kind runs exactly when this is set. */
  tilAlarmInMs?: number;
  tilWarningInMs?: number;
}

const notSet = (): AlarmTimes => ({ tilAlarmInMs: undefined, tilWarningInMs: undefined });

const SHORTEST_PHONE_NUMBER = 3;

/** Which lone-worker alarms run on this phone, and how. */
export class AlarmProfile extends Model {
  /** The SOS key of the phone raises an alarm. */
  alertButton?: boolean;
  /** An alarm can be reset only after the control centre has confirmed it. */
  requiresConfirmation?: boolean;
  /** The user has to try the alarm out after each login. */
  functionTest?: boolean;
  /** Called when an alarm escalates. */
  alarmPhone?: string;
  /** Runs out when the user does not move. */
  timeAlarm = notSet();
  /** Runs out when the server does not answer. */
  technicalAlarm = notSet();

  constructor(parameters?: Partial<AlarmProfile>, serialized?: boolean) {
    super(SerializerMapping.AlarmProfile);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    const phone: unknown = this.alarmPhone;
    if (typeof phone !== 'string' || phone.length < SHORTEST_PHONE_NUMBER) this.alarmPhone = undefined;
    const { tilAlarmInMs } = this.timeAlarm;
    if (typeof tilAlarmInMs !== 'number' || !tilAlarmInMs) this.timeAlarm.tilAlarmInMs = undefined;
  }
}

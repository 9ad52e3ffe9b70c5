import type { IncidentType } from 'core/module/incident/IncidentType';
import type { CheckPoint, Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { FormCase } from 'core/module/task/form/FormCase';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { User } from 'core/module/user/User';
import type { Image } from 'core/utils/camera/Image';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Something that has happened at a site. */
export class Incident extends Model {
  id?: number;
  timestamp!: string;
  /** How often. */
  amount = 1;
  checkpoint?: CheckPoint | Pick<CheckPoint, 'id' | 'name' | 'classifier'>;
  tourpoint?: TourPoint;
  message?: string;
  type?: IncidentType;
  /** Paths on the phone while it is being written, pictures of the server afterwards. */
  attachedPicturePaths: (string | Image)[] = [];
  zone?: Place;
  tour?: Tour;
  /** When it happened, on the user's clock: "22:15" and "2024-05-06". */
  time?: string;
  date?: string;
  formCase?: FormCase;
  user?: Pick<User, 'id' | 'firstName' | 'lastName'>;
  /** The user has set date and time himself. Otherwise the server dates the incident. */
  isTimeChosen?: boolean;
  /** Hash of what it held when it was begun: whatever differs was written by the user, also before a restart. */
  begunAs?: string;
  /** Of the request that will create it: tells after a restart whether it is in the queue. */
  requestId?: string;

  constructor(parameters?: Partial<Incident>, serialized?: boolean) {
    super(SerializerMapping.Incident);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.date ??= dayjs().format('YYYY-MM-DD');
    this.time ??= dayjs().format('HH:mm');
  }
}

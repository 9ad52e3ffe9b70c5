import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { ToastPosition } from 'core/utils/toast/ToastPosition';
import { ToastStyling } from 'core/utils/toast/ToastStyle';

export class Toast extends Model {
  message = '';
  /** How long no other toast is shown, in milliseconds. */
  duration = 0;
  position: ToastPosition = ToastPosition.CENTER;
  /** Vertical, in pixels. */
  offset?: number;
  /** The phone's own look when there is none. */
  style?: ToastStyling;

  constructor(parameters?: Partial<Toast>, serialized?: boolean) {
    super(SerializerMapping.Toast);
    this.construct(parameters, serialized);
  }
}

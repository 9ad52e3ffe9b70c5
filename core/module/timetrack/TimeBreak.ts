/*
 * A concrete span without fields of its own, which hands the base its serializer mapping and then
 * fills itself from the parameters.
 */
import { TimeTrack } from 'core/module/timetrack/TimeTrack';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A pause in a longer span. */
export class TimeBreak extends TimeTrack {
  constructor(parameters?: Partial<TimeBreak>, serialized?: boolean) {
    super(SerializerMapping.TimeBreak);
    this.construct(parameters, serialized);
  }
}

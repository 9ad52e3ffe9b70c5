import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Why a task was not done. */
export class TaskCaseAbortMessage extends Model {
  /** In the words that the user chose from. */
  reason?: string;
  notes?: string;

  constructor(parameters?: Partial<TaskCaseAbortMessage>, serialized?: boolean) {
    super(SerializerMapping.TaskCaseAbortMessage);
    this.construct(parameters, serialized);
  }
}

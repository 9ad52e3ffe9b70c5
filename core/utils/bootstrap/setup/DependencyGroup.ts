import type { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What one feature needs of the phone. The user sees the first condition that is not met. */
export class DependencyGroup extends Model {
  name?: string;
  /** In the order of checking. */
  dependencies: Dependency[] = [];
  /** One that is not watched has failed: the group stays failed. */
  blocked?: boolean;
  icon?: string;
  failedDependency?: Dependency;
  /** Told when the group begins to pass (true) or to fail. */
  onChange?: (passes: boolean) => void;

  constructor(
    parameters?: Partial<Pick<DependencyGroup, 'name' | 'dependencies' | 'icon' | 'onChange'>>,
    serialized?: boolean,
  ) {
    super(SerializerMapping.DependencyGroup);
    this.construct(parameters, serialized);
  }
}

import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { KeyOrText } from 'core/utils/translation/translate';

interface Resolve {
  /** Leads the user to the fix: asks for a permission, opens a settings page. */
  action?: () => unknown;
  /** Without a title there is no button. */
  button: { title?: KeyOrText; icon?: string };
}

interface Fields {
  check: () => unknown;
  skipOnResolve: boolean;
  watch: boolean;
  iosOnly: boolean;
  androidOnly: boolean;
  failInstruction: KeyOrText;
  icon: string;
  resolve: Partial<Resolve>;
}

/** One condition outside the app that a feature needs: a permission, a switch, a part of the phone. */
export class Dependency extends Model {
  /** Met when it answers true. A status that is not known yet is not met. */
  check?: () => unknown;
  /** The latest answer. */
  resolved = false;
  /** Once met it is not checked again: it cannot change. */
  skipOnResolve = false;
  /** Checked again after it has failed. Without it, a failure blocks the group for good. */
  watch = false;
  iosOnly = false;
  androidOnly = false;
  /** Tells what is wrong; may carry markup. */
  failInstruction?: KeyOrText;
  /** Instead of that of the group. */
  icon?: string;
  resolve: Resolve = { action: undefined, button: { title: undefined, icon: undefined } };
  /** The user has pressed the button and is away from the app. */
  tempLock?: boolean;

  constructor(parameters?: Partial<Fields>, serialized?: boolean) {
    super(SerializerMapping.Dependency);
    this.construct(parameters, serialized);
  }
}

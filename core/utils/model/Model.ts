import * as _ from 'core/utils/_';
import { modelHash } from 'core/utils/model/modelHash';

/** Hash of the instance and type id of its class; stored with every record, so that it can be built again. */
export interface Identity {
  h: string;
  n: number;
}

type Fields = Record<string, unknown>;

/**
 * Base of all data classes. An instance takes from the given record only the fields that its class declares.
 *
 *     export class Zone extends Model {
 *       id?: number;
 *       name = '';
 *       readonly settings = { tracking: false };
 *
 *       constructor(parameters?: Partial<Zone>, serialized?: boolean) {
 *         super(SerializerMapping.Zone);
 *         this.construct(parameters, serialized);
 *       }
 *
 *       protected override setup(): void { … }
 *     }
 *
 * The call of `construct` is the last line of the constructor of every class that is really built: only then do all
 * its fields exist. A class that others extend hands the type id on (`constructor(typeId: number) { super(typeId); }`,
 * or no constructor at all) and never calls `construct`; who overrides its `setup` or `onReload` calls `super`'s.
 *
 * Fields are what the class declares, also without a value. Methods stand on the prototype and are never replaced.
 * Services are looked up when needed (`service(X)`) and never kept in a field: fields are stored.
 */
export abstract class Model {
  readonly $s: Identity;

  constructor(typeId: number) {
    this.$s = { h: modelHash(), n: typeId };
  }

  /** Takes over the given fields, then runs `onReload` for a stored record and `setup` for anything else. */
  protected construct(parameters?: unknown, serialized?: boolean): void {
    const fields = this as unknown as Fields;
    const given = isRecord(parameters) ? parameters : undefined;
    if (Object.hasOwn(fields, 'timestamp') && !_.isDefined(given?.['timestamp'])) fields['timestamp'] = _.isoDate();
    if (given) takeOver(fields, given);

    if (serialized) this.onReload();
    else this.setup(parameters);
  }

  /** Completes a new instance; `parameters` is what the constructor was given. */
  protected setup(_parameters?: unknown): void {}

  /** Completes an instance that was built again from its stored record. */
  protected onReload(): void {}
}

function takeOver(fields: Fields, given: Fields): void {
  for (const key of Object.keys(given)) {
    if (!Object.hasOwn(fields, key)) continue;
    const [value, declared] = [given[key], fields[key]];
    if (isRecord(value) && isRecord(declared)) {
      complete(value, declared);
      fields[key] = value;
    } else if (typeof declared !== 'function') {
      fields[key] = value;
    }
  }
}

/** Gives a record, in place and at every depth, the defaults that it lacks. Null is a value and stays. */
function complete(value: Fields, defaults: Fields): void {
  if (value === defaults) return;
  for (const key of Object.keys(defaults)) {
    const [own, fallback] = [value[key], defaults[key]];
    if (own === undefined) value[key] = fallback;
    else if (isObject(own) && isObject(fallback)) complete(own, fallback);
  }
}

/** Records and lists. */
function isObject(value: unknown): value is Fields {
  return typeof value === 'object' && value !== null;
}

function isRecord(value: unknown): value is Fields {
  return isObject(value) && !Array.isArray(value);
}

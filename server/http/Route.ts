import type { Modules, Permission } from 'server/company/users';
import type { Call } from 'server/http/Call';

export interface Route {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Below `/api/`, with `:name` for what changes. */
  path: string;
  /** Also for phones on which nobody is logged in. */
  open?: boolean;
  permission?: Permission;
  module?: keyof Modules;
  /** Gives the `result` of the answer, or throws a `Refusal`. */
  handle: (call: Call) => unknown;
}

// The helpers that everyone uses: `import * as _ from 'core/utils/_'`.
export {
  camelCase,
  capitalize,
  chunk,
  clamp,
  compact,
  difference,
  escapeRegExp,
  groupBy,
  invert,
  isEqual,
  isPlainObject,
  keyBy,
  mapValues,
  maxBy,
  merge,
  minBy,
  omit,
  once,
  orderBy,
  partition,
  pick,
  pickBy,
  pull,
  range,
  remove,
  sortBy,
  sum,
  sumBy,
  uniq,
  uniqBy,
} from 'es-toolkit';
// Paths into nested values, "type.id".
export { get, has, isEmpty, set, unset } from 'es-toolkit/compat';

export * from 'core/utils/helpers/dates';
export * from 'core/utils/helpers/lists';
export * from 'core/utils/helpers/models';
export * from 'core/utils/helpers/promises';
export * from 'core/utils/helpers/texts';

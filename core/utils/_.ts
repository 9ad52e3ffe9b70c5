// The helpers that everyone uses: `import * as _ from 'core/utils/_'`.
export {
  camelCase,
  clamp,
  cloneDeep,
  escapeRegExp,
  groupBy,
  isPlainObject,
  mapValues,
  merge,
  orderBy,
  partition,
  pick,
  pickBy,
  pull,
  range,
  sortBy,
  uniqBy,
} from 'es-toolkit';
// Paths into nested values, "type.id".
export { get, has, isEmpty } from 'es-toolkit/compat';

export * from 'core/utils/helpers/dates';
export * from 'core/utils/helpers/lists';
export * from 'core/utils/helpers/models';
export * from 'core/utils/helpers/promises';
export * from 'core/utils/helpers/texts';

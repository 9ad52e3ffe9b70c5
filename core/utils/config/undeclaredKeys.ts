import * as _ from 'core/utils/_';

/** The dotted keys of a tree, outer ones first, that another one does not have. */
export function undeclaredKeys(values: object, declared: object, prefix = ''): string[] {
  return Object.entries(values).flatMap(([key, value]) => {
    const path = prefix + key;
    const nested = _.isPlainObject(value) ? undeclaredKeys(value, declared, `${path}.`) : [];
    return _.has(declared, path) ? nested : [path, ...nested];
  });
}

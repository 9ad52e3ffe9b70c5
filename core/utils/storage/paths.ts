type Container = Record<string, unknown>;

/** The steps of a path such as `tours[2].points`. */
function steps(path: string): string[] {
  return /^\w+$/.test(path) ? [path] : path.split(/[.[\]]+/).filter(Boolean);
}

function isContainer(value: unknown): value is Container {
  return typeof value === 'object' && value !== null;
}

export function valueAt(root: unknown, path: string): unknown {
  return steps(path).reduce((owner, step) => (isContainer(owner) ? owner[step] : undefined), root);
}

/** Missing steps on the way become plain records, also where a step is a number: ids are no list positions. */
export function setAt(root: object, path: string, value: unknown): void {
  const keys = steps(path);
  const last = keys.pop()!;
  let owner = root as Container;
  for (const key of keys) {
    const next = Object.hasOwn(owner, key) ? owner[key] : undefined;
    owner = isContainer(next) ? next : (owner[key] = {});
  }
  owner[last] = value;
}

export function removeAt(root: unknown, path: string): void {
  const keys = steps(path);
  const last = keys.pop()!;
  const owner = valueAt(root, keys.join('.'));
  if (isContainer(owner)) delete owner[last];
}

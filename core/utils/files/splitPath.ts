/** Parent and name of a path. A directory's path may end with "/"; the parent's does, unless there is none. */
export function splitPath(path: string): [parent: string, name: string] {
  const plain = path.replace(/\/+$/, '');
  const slash = plain.lastIndexOf('/');
  return [plain.slice(0, slash + 1), plain.slice(slash + 1)];
}

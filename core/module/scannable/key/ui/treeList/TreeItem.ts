/** An entry of a tree, with the record that it stands for. */
export interface TreeItem<T = unknown> {
  /** The same whenever the list is built anew: so what was unfolded stays so. */
  id: string;
  name: string;
  icon?: string;
  secondRow?: string;
  thirdRow?: string;
  thirdRowIcon?: string;
  /** Has a button of its own, since a tap on the row folds it. */
  details?: boolean;
  tree: TreeItem<T>[];
  raw: T;
}

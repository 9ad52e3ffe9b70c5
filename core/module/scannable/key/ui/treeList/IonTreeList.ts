import { Component, EventEmitter, Input, OnChanges, Output, SimpleChanges } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { eyeOutline } from 'ionicons/icons';
import type { TreeItem } from 'core/module/scannable/key/ui/treeList/TreeItem';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { StringContains } from 'core/utils/search/StringContains';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ eyeOutline });

interface Row<T> {
  id: string;
  item: TreeItem<T>;
  depth: number;
  /** Only of what can be folded. */
  isOpen?: boolean;
}

/**
 * A tree as rows that fold, however many there are. What the user has folded and unfolded stays so when its records
 * change, until he searches for something else.
 *
 *     <ion-tree-list [items]="items" [collapsed]="!search" [search]="search" (choose)="open($event.raw)" />
 */
@Component({
  selector: 'ion-tree-list',
  imports: [IonIcon, LongList, StringContains, TapRow, TranslatePipe],
  templateUrl: './IonTreeList.html',
  styleUrl: './IonTreeList.scss',
})
export class IonTreeList<T> implements OnChanges {
  @Input({ required: true }) items: readonly TreeItem<T>[] = [];
  /** How a list begins. */
  @Input() collapsed = true;
  /** Is marked in the names and the second rows. */
  @Input() search = '';
  /** After a tap on an entry without entries below it. */
  @Output() readonly choose = new EventEmitter<TreeItem<T>>();
  /** After a tap on the detail button. */
  @Output() readonly showDetails = new EventEmitter<TreeItem<T>>();
  rows: Row<T>[] = [];
  /** By id, what is not as the list began. */
  private readonly toggled = new Set<string>();

  ngOnChanges({ collapsed, search }: SimpleChanges): void {
    if (collapsed || search) this.toggled.clear();
    this.rows = this.rowsOf(this.items);
  }

  tap({ item, isOpen }: Row<T>): void {
    if (isOpen === undefined) return this.choose.emit(item);
    if (!this.toggled.delete(item.id)) this.toggled.add(item.id);
    this.rows = this.rowsOf(this.items);
  }

  private rowsOf(items: readonly TreeItem<T>[], depth = 0): Row<T>[] {
    return items.flatMap((item) => {
      const { id, tree } = item;
      if (!tree.length) return { id, item, depth };
      const isOpen = this.toggled.has(id) === this.collapsed;
      return [{ id, item, depth, isOpen }, ...(isOpen ? this.rowsOf(tree, depth + 1) : [])];
    });
  }
}

/*
 * Gives a file list its icons and its contents. The icons are registered once, when the module
 * loads, and a file's type then selects one by name. The list is filtered by name before it is
 * sorted by name.
 */
import { addIcons } from 'ionicons';
import {
  documentOutline,
  documentTextOutline,
  easelOutline,
  gridOutline,
  imageOutline,
  musicalNotesOutline,
  readerOutline,
  textOutline,
  videocamOutline,
} from 'ionicons/icons';
import type { File } from 'core/module/file/File';
import { optionalOrderBy } from 'core/utils/filters/OptionalOrderByPipe';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';

addIcons({
  documentOutline,
  documentTextOutline,
  easelOutline,
  gridOutline,
  imageOutline,
  musicalNotesOutline,
  readerOutline,
  textOutline,
  videocamOutline,
});

/**
 * Each value must name an icon registered above: ionicons turns readerOutline into
 * 'reader-outline'.
 */
const ICONS: Readonly<Record<string, string>> = {
  pdf: 'reader-outline',
  word: 'document-text-outline',
  excel: 'grid-outline',
  powerpoint: 'easel-outline',
  'doc-text': 'text-outline',
  image: 'image-outline',
  audio: 'musical-notes-outline',
  video: 'videocam-outline',
};

/**
 * A missing type becomes the empty string, which has no key in the table, so it falls back to the
 * plain document just as an unknown type does.
 */
export function fileIcon({ type = '' }: File): string {
  return ICONS[type] ?? 'document-outline';
}

/** Those with the searched text in their name, from A to Z. */
export function shownFiles(files: File[] | null | undefined, search: string): readonly File[] {
  return optionalOrderBy(searchFilter(files ?? [], search, ['name']), 'name');
}

import { Injectable } from '@angular/core';
import { File } from 'core/module/file/File';
import type { FileRecord } from 'core/module/file/FileRecord';
import { DAO } from 'core/utils/http/DAO';

@Injectable({ providedIn: 'root' })
export class FileDAO extends DAO {
  /** Nothing for a site without a list. */
  mapZoneFiles(records: FileRecord[] | null | undefined): File[] | undefined {
    return Array.isArray(records) ? records.map((record) => new File(record)) : undefined;
  }
}

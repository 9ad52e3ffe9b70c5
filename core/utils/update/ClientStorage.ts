import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The company of whoever logged in last. Stays after the logout, for the search for updates. */
@Injectable({ providedIn: 'root' })
export class ClientStorage extends LocalStorageApp<number> {
  constructor() {
    super('client');
  }
}

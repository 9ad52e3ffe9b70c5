import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** Whose positions the phone may still keep for the server: the id of the user who was tracked last. */
@Injectable({ providedIn: 'root' })
export class TrackedUserStorage extends LocalStorageApp<number> {
  constructor() {
    super('tracked_user');
  }
}

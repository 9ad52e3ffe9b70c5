import { Injectable } from '@angular/core';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';

/** The id of the user whose push messages come to this phone: the last one with shifts who has logged in. */
@Injectable({ providedIn: 'root' })
export class PushReceiverStorage extends LocalStorageApp<number> {
  constructor() {
    super('push_receiver');
  }
}

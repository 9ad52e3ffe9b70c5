import { Injectable, inject } from '@angular/core';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

/** Asks the server who has which key. */
@Injectable({ providedIn: 'root' })
export class KeysPreloader extends ControllerPreloader {
  private readonly keys = inject(KeyDAO);

  protected override forward(canceller: Promise<void>): Promise<unknown> {
    return this.keys.getKeyTree(true, canceller);
  }
}

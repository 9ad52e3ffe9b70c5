import { Pipe, PipeTransform } from '@angular/core';
import { label, type KeyOrText } from 'core/utils/translation/translate';

/** For a label in front of its value: `{{ 'SIGNAL' | label }} {{ beacon.rssi }} dBm`. Follows a change of language. */
@Pipe({ name: 'label', pure: false })
export class LabelPipe implements PipeTransform {
  transform(key: KeyOrText): string {
    return label(key);
  }
}

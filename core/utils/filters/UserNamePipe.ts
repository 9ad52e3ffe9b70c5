import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import type { PersonName } from 'core/utils/helpers/texts';

/** "Berg, Anna", or "Berg, A.". */
export function userName(user: PersonName | null | undefined, shortFirstName = false): string {
  return _.formatUserName(user, { shortFirstName }) ?? '';
}

@Pipe({ name: 'userName', pure: false })
export class UserNamePipe implements PipeTransform {
  readonly transform = userName;
}

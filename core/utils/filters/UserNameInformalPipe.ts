import { Pipe, PipeTransform } from '@angular/core';
import * as _ from 'core/utils/_';
import type { PersonName } from 'core/utils/helpers/texts';

/** "Anna Berg", or "A. Berg". */
export function userNameInformal(user: PersonName | null | undefined, shortFirstName = false): string {
  return _.formatUserName(user, { shortFirstName, firstNameFirst: true }) ?? '';
}

@Pipe({ name: 'userNameInformal', pure: false })
export class UserNameInformalPipe implements PipeTransform {
  readonly transform = userNameInformal;
}

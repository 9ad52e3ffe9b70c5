/*
 * Shows the users from the navigation params, sorted and searchable, and opens the one that is
 * selected. On each entry beforeEnter puts them in order once and keeps the result in inOrder;
 * each search then picks from it what aoUsers shows.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cardOutline, personOutline } from 'ionicons/icons';
import type { AdminUsersParams } from 'core/module/admin/users/AdminUsersPreloader';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { userName } from 'core/utils/filters/UserNamePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { SearchField } from 'core/utils/search/SearchField';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cardOutline, personOutline });

const SEARCHED = ['lastName', 'firstName', 'personnelNumber', 'tagId'];

/** Everybody who may get an identity card: first those without one. */
@Component({
  selector: 'admin-users-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, LabelPipe, LongList, SearchField, TapRow, TranslatePipe],
  templateUrl: './AdminUsersView.html',
})
export class AdminUsersController {
  aoUsers: User[] = [];
  readonly nameOf = userName;
  private readonly states = inject(StateService);
  private inOrder: User[] = [];

  beforeEnter(): void {
    // Sorting works in place, so it is done on a copy: AdminUsersPreloader keeps the same array
    // for the way back.
    const users = [...(this.states.getParams<AdminUsersParams>().users ?? [])].sort(byName);
    // The partition keeps the order by name within both groups: with A and C having a card and B
    // and D none, the result is B, D, A, C.
    this.inOrder = _.partition(users, ({ tagId }) => !tagId).flat();
    this.sort();
  }

  afterEnter(): void {
    if (!this.states.getParams<AdminUsersParams>().users) void this.states.goBack({ fast: true });
  }

  /**
   * Filters the whole of inOrder and not the last result, so a shorter search text brings users
   * back.
   */
  sort(search = ''): void {
    this.aoUsers = searchFilter(this.inOrder, search, SEARCHED);
  }

  selectUser(user: User): void {
    // The id goes along with the user because AdminUserPreloader needs it to find him again after
    // a restart.
    void this.states.go(State.ADMIN_ASSIGN_CHECKPOINT_TO_USER, { userId: user.id, user });
  }
}

/**
 * First names decide only between equal last names, where the first comparison gives 0. A missing
 * name is compared as an empty one.
 */
function byName(a: User, b: User): number {
  const compare = (name: 'lastName' | 'firstName') => (a[name] ?? '').localeCompare(b[name] ?? '');
  return compare('lastName') || compare('firstName');
}

import { Injectable, inject } from '@angular/core';
import { AdminUsersPreloader } from 'core/module/admin/users/AdminUsersPreloader';
import type { User } from 'core/module/user/User';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface AdminUserParams {
  userId?: number;
  user?: User | null;
}

/** After a restart the screen knows only the id of its user. */
@Injectable({ providedIn: 'root' })
export class AdminUserPreloader extends ControllerPreloader<AdminUserParams> {
  private readonly users = inject(AdminUsersPreloader);

  protected override async back(canceller: Promise<void>, params: AdminUserParams): Promise<void> {
    if (params.user) return;
    const users = await this.users.known(canceller).catch(() => []); // the screen goes further back
    params.user = users.find(({ id }) => id === params.userId);
  }
}

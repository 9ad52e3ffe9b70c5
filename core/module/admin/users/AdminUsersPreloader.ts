import { Injectable, inject } from '@angular/core';
import type { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';
import { Time } from 'core/utils/time/Time';

export interface AdminUsersParams {
  users?: User[] | null;
}

/**
 * Asks who may get an identity card. The answer is never stored with the screen: whoever knows the id of a card can log
 * in with it.
 */
@Injectable({ providedIn: 'root' })
export class AdminUsersPreloader extends ControllerPreloader<AdminUsersParams> {
  private readonly dao = inject(UserDAO);
  private readonly time = inject(Time);
  /** For the way back. */
  private loaded?: User[];

  constructor() {
    super();
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => (this.loaded = undefined));
  }

  /** Those that the list was shown with; after a restart as the server knows them. */
  async known(canceller: Promise<void>): Promise<User[]> {
    return (this.loaded ??= await this.dao.list(canceller));
  }

  protected override async forward(canceller: Promise<void>, params: AdminUsersParams): Promise<unknown> {
    this.loaded = params.users = undefined;
    params.users = await this.known(canceller);
    await this.time.delay(); // a thousand users have kept a slow phone busy: it may breathe before it draws them
    return params.users;
  }

  protected override async back(canceller: Promise<void>, params: AdminUsersParams): Promise<void> {
    params.users = await this.known(canceller).catch(() => undefined); // the screen goes further back
  }
}

import { UserListStorage } from 'core/utils/storage/UserListStorage';

/** What a user has done and the server had not got when his session ended, until he comes back. */
export class LeftChangesStorage extends UserListStorage<object> {
  constructor(userId: number) {
    super('unsent', userId);
  }
}

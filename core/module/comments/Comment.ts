import type { Person } from 'core/module/user/Person';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** What somebody has written about a case, one of its jobs or an absence, or an answer to that. */
export class Comment extends Model {
  /** Of the server: not there yet while a comment of this phone waits to be sent. */
  id?: number;
  created?: string;
  message?: string;
  author?: Person;
  /** The oldest first. An answer has none. */
  replies?: Comment[];
  /** Of its creation: what follows waits for the id that this brings. */
  requestTicket?: RequestTicket;

  constructor(parameters?: Partial<Comment>, serialized?: boolean) {
    super(SerializerMapping.Comment);
    this.construct(parameters, serialized);
  }
}

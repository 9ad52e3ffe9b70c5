import type { IncidentTypeRecord } from 'core/module/incident/IncidentTypeRecord';
import type { User } from 'core/module/user/User';

interface Named {
  id?: number;
  name?: string;
}

/** An incident in a list of the server. Whom and what it names comes in `entities`. */
export interface IncidentRecord {
  id: number;
  amount?: number;
  text?: string;
  created?: string;
  files?: { url: string; normalizedUrl?: string | null; thumbnailUrl?: string | null }[] | null;
  entities?: {
    user?: Pick<User, 'id' | 'firstName' | 'lastName'>;
    occurrenceType?: IncidentTypeRecord;
    scannable?: Named;
    zone?: Named;
    customer?: Named;
  };
}

import type { DevServer } from 'server/DevServer';
import type { Company } from 'server/company/Company';
import type { User } from 'server/company/users';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Upload } from 'server/http/Upload';

interface CallParts {
  method: string;
  route: string;
  params: Record<string, unknown>;
  query: Record<string, unknown>;
  body: Record<string, unknown>;
  files: Upload[];
  authorization?: string;
  origin: string;
  /** Fires when the phone has closed the connection. */
  gone: AbortSignal;
}

/** One request, as the routes see it. */
export class Call {
  readonly method: string;
  readonly route: string;
  readonly query: Fields;
  readonly body: Fields;
  readonly files: Upload[];
  /** Under which the phone knows this server. */
  readonly origin: string;
  readonly gone: AbortSignal;
  /** Uploads can't set headers: their token is a field of the form. */
  readonly token: string | undefined;
  readonly arrived: number;
  /** When it happened on the phone, which may be hours ago. */
  readonly time: string;
  /** Set by a login: goes back in the answer's header. */
  newToken?: string;

  private readonly params: Fields;

  constructor(
    readonly server: DevServer,
    { method, route, params, query, body, files, authorization, origin, gone }: CallParts,
  ) {
    this.method = method;
    this.route = route;
    this.params = new Fields(params);
    this.query = new Fields(query);
    this.body = new Fields(body);
    this.files = files;
    this.origin = origin;
    this.gone = gone;
    this.token = authorization ?? (files.length ? this.body.text('token') : undefined);
    this.arrived = server.now();
    this.time = new Date(this.arrived - (this.body.number('timeOffset') ?? 0)).toISOString();
  }

  get company(): Company {
    return this.server.company;
  }

  get userOrNull(): User | null {
    const id = this.server.sessions.userOf(this.token);
    return this.company.users.find((user) => user.id === id) ?? null;
  }

  /** Whoever is logged in; without anybody the request is refused. */
  get user(): User {
    if (!this.userOrNull) throw new Refusal('SESSION_EXPIRED');
    return this.userOrNull;
  }

  /** The id at this place of the address. */
  id(name: string): number {
    return Fields.needed(name, this.params.number(name));
  }
}

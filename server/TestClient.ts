/*
 * Talks to the API with `fetch` and carries the session from one request to the next. `send` goes
 * through `raw` and unpacks the JSON; whoever calls `raw` directly gets the bare response, and its
 * token isn't kept.
 */
import type { DevServer } from 'server/DevServer';

interface Answer<T = unknown> {
  status: number;
  result: T;
  error: { code: unknown; msg: string | null; additional?: unknown };
  token: string | null;
  headers: Headers;
}

/** A phone as the server sees it: sends what it is told, and keeps the token that it is given. */
export class TestClient {
  token = '';

  constructor(readonly address: string) {}

  static async start(server: DevServer): Promise<TestClient> {
    return new TestClient(await server.listen());
  }

  async logIn(username: string): Promise<this> {
    await this.send('POST', 'auth/app', { username, password: username });
    return this;
  }

  async send<T = unknown>(method: string, route: string, body?: object): Promise<Answer<T>> {
    const response = await this.raw(method, route, body);
    const token = response.headers.get('Authorization');
    // An answer without the header leaves the earlier token in force.
    if (token) this.token = token;
    const envelope = (await response.json()) as Omit<Answer<T>, 'token' | 'headers'>;
    return { ...envelope, token, headers: response.headers };
  }

  raw(method: string, route: string, body?: object, signal?: AbortSignal): Promise<Response> {
    // A form gets no content type here, because `fetch` has to write the one that names the
    // boundary between the parts.
    const isForm = body instanceof FormData;
    return fetch(`${this.address}/api/${route}`, {
      method,
      signal,
      headers: {
        ...(this.token && !isForm && { Authorization: this.token }),
        ...(body && !isForm && { 'Content-Type': 'application/json' }),
      },
      body: isForm ? body : body && JSON.stringify(body),
    });
  }
}

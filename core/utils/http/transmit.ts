/*
 * Carries out one request with `fetch` and folds every outcome into a `RawReply`. Error codes such
 * as 404 or 503 come back with their own status; a caller has to look at `status`, as nothing is
 * thrown for them.
 */
import { parseBody } from 'core/utils/http/parseBody';
import type { ReplyHeaders } from 'core/utils/http/ReplyHeaders';
import type { RawReply, RequestConfig } from 'core/utils/http/RequestConfig';

/** Sends one request. Never fails for want of a reply: that is a reply with the status -1. */
export async function transmit(config: RequestConfig): Promise<RawReply> {
  const { method, url, headers, data, signal } = config;
  // `fetch` throws on a GET with a body, which would end below as a status of -1.
  const body = method === 'GET' || data === undefined ? undefined : JSON.stringify(data);
  try {
    const reply = await fetch(url, { method, headers, body, signal });
    // Inside the `try` as well: a connection that breaks off in the middle of the body also gives
    // -1, although a status had arrived.
    const text = await reply.text();
    const data = text ? parseBody(text) : undefined;
    return { data, status: reply.status, headers: readable(reply.headers), config };
  } catch {
    return { status: -1, config };
  }
}

function readable(headers: Headers): ReplyHeaders {
  // Without a name it gives all headers as an object with lower-case keys; with one, its value, or
  // null when the header is absent.
  const read = (name?: string) => (name === undefined ? Object.fromEntries(headers) : headers.get(name));
  return read as ReplyHeaders;
}

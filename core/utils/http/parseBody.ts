/** The record in a body of JSON, or the text when it is none: a page of HTML, for example. */
export function parseBody(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

/*
 * Gives the test window a FileTransfer that uploads with fetch, so the app's way for phones can
 * run in a test. usePhoneTransfer puts it in place and tells the platform that it is no browser.
 */
import { Platform } from 'core/utils/platform/Platform';
import type { TestApp } from 'tests/queue/TestApp';

interface Settings {
  fileKey: string;
  fileName: string;
  params: Record<string, unknown>;
}
type Ok = (reply: { responseCode: number; response: string }) => void;

const BOUNDARY = 'phone';

function part(disposition: string, value: string): string {
  return `--${BOUNDARY}\r\nContent-Disposition: form-data; ${disposition}\r\n\r\n${value}\r\n`;
}

/** The file transfer of a phone, with a file at every path. */
class PhoneTransfer {
  private readonly end = new AbortController();

  /**
   * Builds the multipart body by hand, with the path itself as the file's content. Any HTTP status
   * goes to ok; err gets 4 after an abort and 3 otherwise, also when ok throws.
   */
  upload(path: string, url: string, ok: Ok, err: (failure: { code: number }) => void, settings: Settings): void {
    const fields = Object.entries(settings.params).map(([name, value]) => part(`name="${name}"`, String(value)));
    const file = part(`name="${settings.fileKey}"; filename="${settings.fileName}"`, path);
    const headers = { 'Content-Type': `multipart/form-data; boundary=${BOUNDARY}` };
    fetch(url, {
      method: 'POST',
      headers,
      body: `${fields.join('')}${file}--${BOUNDARY}--\r\n`,
      signal: this.end.signal,
    })
      .then(async (reply) => ok({ responseCode: reply.status, response: await reply.text() }))
      .catch(() => err({ code: this.end.signal.aborted ? 4 : 3 }));
  }

  abort(): void {
    // The signal stays aborted, so a later upload on the same object fails as well.
    this.end.abort();
  }
}

/** Uploads work on phones only. */
export function usePhoneTransfer({ injector }: TestApp): void {
  Object.assign(window, { FileTransfer: PhoneTransfer });
  Object.assign(injector.get(Platform), { isBrowser: false });
}

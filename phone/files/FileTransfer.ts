/*
 * Sends a file as a form, or fetches one and saves it, with XMLHttpRequest, because that reports
 * upload progress and can be aborted. Both directions take the same path: open() prepares the
 * request, report() passes on its progress, and send() waits for its end. The request is kept on
 * the instance so that abort() can reach it. Failures on the way are shaped by failureOf(), which
 * adds the server's status when there was a reply.
 */
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { isIOS } from 'phone/bridge/platform';
import { pathOf } from 'phone/files/addresses';
import { type Entry, readFile } from 'phone/files/Entry';
import { parentOf } from 'phone/files/FileStore';
import { store } from 'phone/files/store';
import { entryAt } from 'phone/facilities/files';

const Code = { FILE_NOT_FOUND: 1, INVALID_URL: 2, CONNECTION: 3, ABORTED: 4 } as const;
/** What a reply of HTTP 400 and above is called. */
const REFUSED = isIOS ? Code.CONNECTION : Code.FILE_NOT_FOUND;

interface Options {
  fileKey?: string;
  fileName?: string;
  mimeType?: string;
  httpMethod?: string;
  /** Texts only. */
  params?: Record<string, string>;
  headers?: Record<string, string>;
}

interface UploadResult {
  responseCode: number;
  response: string;
  bytesSent: number;
  headers?: Record<string, string>;
}

interface Failure {
  code: number;
  source: string;
  target: string;
  http_status?: number;
  body?: string;
}

type Progress = Callback<{ loaded: number; total: number; lengthComputable: boolean }>;

/** One transfer of one file. */
export class FileTransfer {
  onprogress?: Progress;
  private request?: XMLHttpRequest;
  /**
   * Never reset, so an instance that was aborted once refuses each later transfer.
   */
  private isAborted = false;

  upload(source: string, target: string, ok: Callback<UploadResult>, err: Callback, options: Options = {}): void {
    const failure = (code: number, reply?: XMLHttpRequest): Failure => failureOf(code, source, target, reply);
    answer('FileTransfer.upload', ok, err, async () => {
      const file = await readFile(pathOf(source)).catch(() => Promise.reject(failure(Code.FILE_NOT_FOUND)));
      const form = formOf(file, options);
      const request = this.open(options.httpMethod ?? 'POST', target, options.headers, failure);
      // Must be text, as responseText throws for a blob.
      request.responseType = 'text';
      // Progress of the bytes sent is told by request.upload; the request itself tells that of the
      // reply, which is what a download needs.
      this.report(request.upload);
      await this.send(request, form, failure);
      const { status: responseCode, responseText: response } = request;
      // Counts the file alone, without the form's other fields and borders. Only iOS gets the
      // reply's headers.
      return { responseCode, response, bytesSent: file.size, ...(isIOS && { headers: headersOf(request) }) };
    });
  }

  download(
    source: string,
    target: string,
    ok: Callback<Entry>,
    err: Callback,
    _trustAllHosts = false,
    options: Pick<Options, 'headers'> = {},
  ): void {
    const failure = (code: number, reply?: XMLHttpRequest): Failure => failureOf(code, source, target, reply);
    answer('FileTransfer.download', ok, err, async () => {
      const request = this.open('GET', source, options.headers, failure);
      request.responseType = 'blob';
      this.report(request);
      await this.send(request, null, failure);
      // Whatever stops the saving, even a full store, is told as FILE_NOT_FOUND.
      return await save(request.response as Blob, target).catch(() => Promise.reject(failure(Code.FILE_NOT_FOUND)));
    });
  }

  abort(): void {
    // The flag covers the time before a request exists, as while upload() still reads its file:
    // open() then throws ABORTED. A running request is rejected through its onabort instead.
    this.isAborted = true;
    this.request?.abort();
  }

  private open(
    method: string,
    url: string,
    headers: Record<string, string> = {},
    failure: (code: number) => Failure,
  ): XMLHttpRequest {
    if (this.isAborted) throw failure(Code.ABORTED);
    const request = new XMLHttpRequest();
    this.request = request;
    try {
      // Throws at once for an address that cannot be parsed; a server that cannot be reached shows
      // only later, in onerror.
      request.open(method, url);
    } catch {
      throw failure(Code.INVALID_URL);
    }
    // Headers can be set only between open() and send().
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    return request;
  }

  private report(sender: XMLHttpRequestEventTarget): void {
    sender.addEventListener('progress', (event) => {
      const { loaded, total, lengthComputable } = event as ProgressEvent;
      // Looks up onprogress at each event, so the app may set or change it after the start.
      tell(this.onprogress, { loaded, total, lengthComputable });
    });
  }

  private send(
    request: XMLHttpRequest,
    body: FormData | null,
    failure: (code: number, reply?: XMLHttpRequest) => Failure,
  ): Promise<void> {
    return new Promise((resolve, reject) => {
      // A load means only that a reply came, whatever its status. A 404 therefore rejects here,
      // with code 3 on iOS and 1 elsewhere, along with the status.
      request.onload = () => (request.status < 400 ? resolve() : reject(failure(REFUSED, request)));
      request.onerror = () => reject(failure(Code.CONNECTION));
      request.onabort = () => reject(failure(Code.ABORTED));
      request.send(body);
    });
  }
}

/**
 * A missing option falls back to its default: the field "file", the name "image.jpg" and the type
 * image/jpeg, whatever the file itself says.
 */
function formOf(file: File, { fileKey = 'file', fileName = 'image.jpg', mimeType, params = {} }: Options): FormData {
  const form = new FormData();
  // The texts come before the file, so a server that reads the form in order knows them by then.
  for (const [name, value] of Object.entries(params)) form.append(name, value);
  form.append(fileKey, new Blob([file], { type: mimeType ?? 'image/jpeg' }), fileName);
  return form;
}

async function save(content: Blob, target: string): Promise<Entry> {
  const path = pathOf(target);
  await store.createFolders(parentOf(path));
  await store.createFile(path);
  // Empties a file left from before, as a shorter download would otherwise keep the end of the old
  // content.
  await store.truncate(path, 0);
  await store.write(path, content);
  return entryAt(target);
}

function failureOf(code: number, source: string, target: string, reply?: XMLHttpRequest): Failure {
  if (!reply) return { code, source, target };
  // For a download the reply is a blob and reading responseText would throw, so the body stays
  // undefined.
  const body = reply.responseType === 'text' ? reply.responseText : undefined;
  return { code, source, target, http_status: reply.status, body };
}

function headersOf(request: XMLHttpRequest): Record<string, string> {
  const lines = request.getAllResponseHeaders().trim().split(/\r?\n/);
  // Splits at the first colon only, since the group takes the rest: "Date: 10:30" gives "Date",
  // "10:30" and an empty remainder, which slice drops.
  return Object.fromEntries(lines.map((line) => line.split(/:\s*(.*)/s).slice(0, 2) as [string, string]));
}

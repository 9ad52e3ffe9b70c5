import { splitPath } from 'core/utils/helpers/texts';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';

/** What the phone's file transfer says when it fails. */
export const TransferCode = { FILE_NOT_FOUND: 1, INVALID_URL: 2, NO_CONNECTION: 3, ABORTED: 4 } as const;

/** After so long without a byte a connection has died without a word. */
export const LONGEST_SILENCE_MS = 60_000;
/** What a form has after its file: some phones do not report that it has gone out, too. */
const CLOSING_BYTES = 4096;
/** Phones count bytes as sent that still wait in their buffer, and a poor uplink takes no more than 4 kB a second. */
const SLOWEST_BYTES_PER_MS = 4;
const LONGEST_BUFFERING_MS = 10 * 60_000;

interface NativeTransfer {
  onprogress: ((report: { loaded: number; total: number }) => void) | null;
  upload(
    path: string,
    url: string,
    ok: (reply: { responseCode: number; response: unknown; headers?: unknown }) => void,
    err: (failure: { code?: number; http_status?: number | null; body?: unknown }) => void,
    options: { fileKey: string; fileName: string; params: Record<string, string> },
    trustAllHosts: boolean,
  ): void;
  abort(): void;
}

export interface TransferReply {
  status: number;
  body: unknown;
  headers?: unknown;
}

/** No reply of a server: the file did not get there. */
export class TransferFailure {
  constructor(
    readonly code: number | undefined,
    readonly cause: unknown,
  ) {}
}

/** One file on its way to the server. */
export class Transfer {
  /** For the log. */
  readonly name: string;
  private percent = 0;
  private patientUntil = 0;
  private readonly transfer: NativeTransfer;

  constructor(
    private readonly path: string,
    /** How long the server may take for its answer once it has the file: cut off, it would get the file twice. */
    private readonly longestAnswerMs: number,
    private readonly onSent: () => void,
  ) {
    this.name = splitPath(path).name;
    this.transfer = new (window as unknown as { FileTransfer: new () => NativeTransfer }).FileTransfer();
  }

  get progressText(): string {
    return `${this.name} at ${this.percent}%`;
  }

  /** Rejects with a `TransferFailure`. */
  async start(
    url: string,
    params: object,
    { fileKey = 'file', fileName = 'upload.jpg' }: HTTPReqOptions,
  ): Promise<TransferReply> {
    this.transfer.onprogress = ({ loaded, total }) => this.follow(loaded, total);
    const upload = (resolve: (reply: TransferReply) => void, reject: (failure: TransferFailure) => void) =>
      this.transfer.upload(
        this.path,
        url,
        ({ responseCode, response, headers }) => resolve({ status: responseCode, body: response, headers }),
        (failure) => {
          const { code, http_status: status, body } = failure;
          // A reply with an error status is a failure to the phone, and yet the server has answered.
          if (status && status > 0) resolve({ status, body });
          else reject(new TransferFailure(code, failure));
        },
        { fileKey, fileName, params: formFields(params) },
        false,
      );
    try {
      return await answerWithin<TransferReply>(LONGEST_SILENCE_MS, upload, () => this.patientUntil);
    } catch (failure) {
      if (failure !== NO_ANSWER) throw failure;
      this.abort();
      throw new TransferFailure(TransferCode.NO_CONNECTION, failure);
    }
  }

  abort(): void {
    this.transfer.abort();
  }

  private follow(loaded: number, total: number): void {
    const before = this.percent;
    this.percent = total ? Math.round((loaded / total) * 100) : 0;
    // Without a total every report may be the last one.
    const isUnderWay = loaded + CLOSING_BYTES < total;
    const bufferingMs = Math.min(loaded / SLOWEST_BYTES_PER_MS, LONGEST_BUFFERING_MS);
    const answerMs = Math.max(this.longestAnswerMs, bufferingMs);
    this.patientUntil = performance.now() + (isUnderWay ? LONGEST_SILENCE_MS : answerMs);
    if (this.percent >= 100 && before < 100) this.onSent();
  }
}

/** Fields of a form are texts. What becomes of a record such as a position would be different on each phone. */
function formFields(values: object): Record<string, string> {
  const given = Object.entries(values).filter(([, value]) => value !== undefined);
  return Object.fromEntries(
    given.map(([name, value]) => [name, typeof value === 'string' ? value : JSON.stringify(value)]),
  );
}

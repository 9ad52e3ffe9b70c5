import { splitPath } from 'core/utils/helpers/texts';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';

/** What the phone's file transfer says when it fails. */
export const TransferCode = { FILE_NOT_FOUND: 1, INVALID_URL: 2, NO_CONNECTION: 3, ABORTED: 4 } as const;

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
  private readonly transfer: NativeTransfer;

  constructor(
    private readonly path: string,
    private readonly onSent: () => void,
  ) {
    this.name = splitPath(path).name;
    this.transfer = new (window as unknown as { FileTransfer: new () => NativeTransfer }).FileTransfer();
  }

  get progressText(): string {
    return `${this.name} at ${this.percent}%`;
  }

  /** Rejects with a `TransferFailure`. */
  start(
    url: string,
    params: object,
    { fileKey = 'file', fileName = 'upload.jpg' }: HTTPReqOptions,
  ): Promise<TransferReply> {
    this.transfer.onprogress = ({ loaded, total }) => this.follow(loaded, total);
    return new Promise((resolve, reject) =>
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
      ),
    );
  }

  abort(): void {
    this.transfer.abort();
  }

  private follow(loaded: number, total: number): void {
    const before = this.percent;
    this.percent = total ? Math.round((loaded / total) * 100) : 0;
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

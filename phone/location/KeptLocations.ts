import { memory } from 'phone/bridge/phoneMemory';
import { render, type TrackedLocation } from 'phone/location/TrackedLocation';

/** Of the configuration that the app hands over. */
export interface UploadSettings {
  url?: string;
  headers?: Record<string, string>;
  autoSync?: boolean;
  locationTemplate?: string;
  /** "DESC" sends the newest first. */
  locationsOrderDirection?: string;
  /** Below zero, all are kept. */
  maxRecordsToPersist?: number;
}

type Request = (url: string, init: RequestInit) => Promise<Response>;

/**
 * Positions on their way to the server. They outlive the app, and go out with the address, the headers and the template
 * that are set by then, whoever they were recorded for.
 */
export class KeptLocations {
  private readonly state = memory.record('keptLocations', { list: [] as TrackedLocation[] });
  private isSending = false;

  constructor(
    private readonly settings: UploadSettings,
    private readonly request: Request,
  ) {}

  get list(): readonly TrackedLocation[] {
    return this.state.list;
  }

  keep(location: TrackedLocation): void {
    this.state.list = [...this.state.list, location];
    this.trim();
    void this.send();
  }

  /** To be called when the settings have changed: the oldest beyond the wanted number are gone. */
  trim(): void {
    const { maxRecordsToPersist: most = -1 } = this.settings;
    if (most >= 0) this.state.list = most ? this.state.list.slice(-most) : [];
  }

  /** What the server does not take stays for the next time. */
  async send(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    try {
      for (let next = this.next(); next; next = this.next()) {
        if (!(await this.isTaken(next))) return;
        const sent = next;
        this.state.list = this.state.list.filter((location) => location !== sent);
      }
    } finally {
      this.isSending = false;
    }
  }

  private next(): TrackedLocation | undefined {
    const { autoSync, url, locationsOrderDirection } = this.settings;
    if (!autoSync || !url) return undefined;
    return this.state.list.at(locationsOrderDirection === 'DESC' ? -1 : 0);
  }

  private async isTaken(location: TrackedLocation): Promise<boolean> {
    const { url, headers, locationTemplate } = this.settings;
    const init = { method: 'POST', headers: { 'Content-Type': 'application/json', ...headers } };
    try {
      return (await this.request(url!, { ...init, body: render(locationTemplate, location) })).ok;
    } catch {
      return false; // no connection
    }
  }
}

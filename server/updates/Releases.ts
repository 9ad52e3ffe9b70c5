import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { zipSync } from 'fflate';

interface SetFile {
  version: string;
  filename: string;
  size: number;
}

interface Manifest {
  files: Record<string, SetFile>;
  version: string;
  versionReadable: string;
}

/** What happens to a file on its way to the phone. */
type Fault = 'cutOff' | 'damaged' | 'stalled';

/** What the update server has for phones: a set of scripts and styles, at first that of the package, and a package. */
export class Releases {
  /** How often phones have looked for a new set. */
  asked = 0;
  /** The files that phones have asked for, oldest first. */
  readonly fetched: string[] = [];
  readonly faults = new Map<string, Fault>();
  /** By default the package server has the built version. */
  newPackage?: { version: string; minVersion?: string };
  private readonly changed = new Map<string, Buffer>();
  private versionReadable?: string;

  /** The folder of the built app. */
  constructor(private readonly www: string) {}

  /** From now on phones are offered the packaged set with these changes. */
  publish(version: string, changes: Record<string, (content: string) => string>): void {
    this.versionReadable = version;
    this.changed.clear();
    for (const [filename, change] of Object.entries(changes)) {
      this.changed.set(filename, Buffer.from(change(this.read(filename).toString())));
    }
  }

  get manifest(): Manifest {
    const { packaged } = this;
    const files = Object.entries(packaged.files).map(([key, file]) => {
      const content = this.changed.get(file.filename);
      return [key, content ? { ...file, version: sha1(content), size: content.length } : file];
    });
    return {
      ...packaged,
      files: Object.fromEntries(files) as Manifest['files'],
      version: sha1(JSON.stringify(files)),
      versionReadable: this.versionReadable ?? packaged.versionReadable,
    };
  }

  /** A file of the set in an archive of its own; nothing when the set has none of this name. */
  archive(filename: string): Buffer | undefined {
    if (!Object.values(this.packaged.files).some((file) => file.filename === filename)) return undefined;
    this.fetched.push(filename);
    const content = this.read(filename);
    const sent = this.faults.get(filename) === 'damaged' ? Buffer.concat([content, Buffer.from('\n')]) : content;
    return zip(basename(filename), sent);
  }

  get package(): { version: string; minVersion?: string } {
    return this.newPackage ?? { version: this.packaged.versionReadable };
  }

  /** As large as needed to see a progress. */
  get packageArchive(): Buffer {
    const { version } = this.package;
    return zip('package.json', Buffer.from(JSON.stringify({ version, content: '.'.repeat(2_000_000) })), 0);
  }

  /** Read each time: a build replaces it. */
  private get packaged(): Manifest {
    return JSON.parse(readFileSync(join(this.www, 'manifest.json'), 'utf8')) as Manifest;
  }

  private read(filename: string): Buffer {
    return this.changed.get(filename) ?? readFileSync(join(this.www, filename));
  }
}

function zip(name: string, content: Buffer, level: 0 | 1 = 1): Buffer {
  return Buffer.from(zipSync({ [name]: new Uint8Array(content) }, { level }));
}

function sha1(content: Buffer | string): string {
  return createHash('sha1').update(content).digest('hex');
}

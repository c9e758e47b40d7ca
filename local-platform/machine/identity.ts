import { randomUUID } from 'node:crypto';
import { arch, hostname, platform, userInfo } from 'node:os';
import { join } from 'node:path';
import type { MachineRow, RecordStore } from '../contract';

const FIRST_VERSION = '1.0.0';

type StoredIdentity = {
  id: string;
  createdAt: number;
  updatedAt: number;
  /** The metadata text as it was last written, with the changes that clients made to it. */
  metadata: string;
  metadataVersion: number;
};

const KEY = 'machine/identity';
const VERSION_KEY = 'machine/version';
const STARTS_KEY = 'machine/starts';

/** Clients may write anything as metadata. Anything but an object counts as empty. */
function readObject(text: string): Record<string, unknown> {
  try {
    return { ...JSON.parse(text) };
  } catch {
    return {};
  }
}

/** The name and the home of this computer, as its daemon reports them. */
export class MachineIdentity {
  #stored: StoredIdentity;
  #startTime = 0;

  constructor(
    private readonly store: RecordStore,
    readonly homeDir: string,
    private readonly now: () => number,
    readonly host = hostname(),
  ) {
    const at = now();
    this.#noteStart();
    const known = store.get<StoredIdentity>(KEY);
    const renamed = known ? { displayName: readObject(known.metadata).displayName } : {};
    const metadata = JSON.stringify({ ...this.#ownMetadata(), ...renamed });
    if (known?.metadata === metadata) {
      this.#stored = known;
      return;
    }
    this.#stored = {
      id: known?.id ?? `norvo-${randomUUID()}`,
      createdAt: known?.createdAt ?? at,
      updatedAt: at,
      metadata,
      metadataVersion: (known?.metadataVersion ?? 0) + 1,
    };
    store.set(KEY, this.#stored);
  }

  get id(): string {
    return this.#stored.id;
  }

  /** The version of the background service. */
  get version(): string {
    return this.store.get<string>(VERSION_KEY) ?? FIRST_VERSION;
  }

  /** Restarts the background service with the new version. */
  install(version: string): void {
    this.store.set(VERSION_KEY, version);
    this.#noteStart();
    this.setMetadata(JSON.stringify({ ...readObject(this.#stored.metadata), pelluCliVersion: version }));
  }

  get toolHomeDir(): string {
    return join(this.homeDir, '.pellu');
  }

  get platform(): string {
    return platform();
  }

  row(): MachineRow {
    const { id, createdAt, updatedAt, metadata, metadataVersion } = this.#stored;
    return {
      id,
      seq: metadataVersion,
      createdAt,
      updatedAt,
      active: true,
      activeAt: this.now(),
      metadata,
      metadataVersion,
      hostState: JSON.stringify({
        pid: process.pid,
        startTime: this.#startTime,
        startedWithCliVersion: this.version,
      }),
      hostStateVersion: this.store.get<number>(STARTS_KEY) ?? 0,
    };
  }

  setMetadata(metadata: string): MachineRow {
    const { metadataVersion } = this.#stored;
    this.#stored = {
      ...this.#stored,
      metadata,
      metadataVersion: metadataVersion + 1,
      updatedAt: this.now(),
    };
    this.store.set(KEY, this.#stored);
    return this.row();
  }

  /** The daemon's description of itself for an app on the same computer. */
  hostInfo() {
    return { machineId: this.id, ...readObject(this.#stored.metadata) };
  }

  #noteStart(): void {
    this.#startTime = this.now();
    this.store.set(STARTS_KEY, (this.store.get<number>(STARTS_KEY) ?? 0) + 1);
  }

  #ownMetadata() {
    return {
      host: this.host,
      platform: this.platform,
      pelluCliVersion: this.version,
      pelluHomeDir: this.toolHomeDir,
      homeDir: this.homeDir,
      username: userInfo().username,
      arch: arch(),
      daemonLastKnownStatus: 'running',
    };
  }
}

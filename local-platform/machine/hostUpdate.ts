/** Updates the machine's background service: it reports a new version, and a new start time. */
import type { HostUpdateState } from '../contract';
import type { Clock } from './clock';
import type { MachineIdentity } from './identity';

const NEWEST_VERSION = '1.1.0';
const STEPS = ['queued', 'downloading', 'applying', 'health-checking'];
const STEP_MS = 900;

export class HostUpdate {
  /**
   * Null until the first update starts. It lives in memory only, whereas the installed version is
   * stored by the identity.
   */
  #operation: HostUpdateState['operation'] = null;
  readonly #closing = new AbortController();

  constructor(
    private readonly identity: MachineIdentity,
    private readonly clock: Clock,
    private readonly onUpdated: () => void,
  ) {}

  state(): HostUpdateState {
    const installedVersion = this.identity.version;
    return {
      target: { machineId: this.identity.id },
      installedVersion,
      availableVersion: NEWEST_VERSION,
      updateAvailable: installedVersion !== NEWEST_VERSION,
      operation: this.#operation,
    };
  }

  start(): boolean {
    const isRunning = this.#operation !== null && this.#operation.status !== 'succeeded';
    if (isRunning || !this.state().updateAvailable) return false;
    // #run sets the first status before it first waits, so a second start() right after this one
    // already finds an update running and returns false.
    void this.#run(this.identity.version);
    return true;
  }

  /** Cancels an update that isn't installed yet. */
  close(): void {
    this.#closing.abort();
  }

  async #run(sourceVersion: string): Promise<void> {
    const { signal } = this.#closing;
    const operation = { sourceVersion, targetVersion: NEWEST_VERSION };
    for (const status of STEPS) {
      this.#operation = { ...operation, status };
      await this.clock.sleep(STEP_MS, signal);
      // Checked after each wait, so that close() during any step prevents the installation. Four
      // steps of 900 ms put it 3.6 seconds after the start.
      if (signal.aborted) return;
    }
    // Must precede onUpdated, whose listener reads the new version and start time from the
    // identity.
    this.identity.install(NEWEST_VERSION);
    this.#operation = { ...operation, status: 'succeeded' };
    this.onUpdated();
  }
}

/**
 * Runs outside the app's sandbox, with full access to Node. It starts a local platform and provides the sandbox with a
 * network.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { TestEnvironment } from 'jest-environment-node';
import { require as requireTypeScript } from 'tsx/cjs/api';
import WebSocket from 'ws';
import type { LocalPlatform } from '../../local-platform';

/** How long the app may react to its closed connections, which can make it load modules. */
const CLOSING_MS = 100;

// Exits at once: a worker would otherwise free its large heap first, and Jest reports a leak after half a second.
process.once('beforeExit', () => process.exit());

export default class PhoneEnvironment extends TestEnvironment {
  override customExportConditions = ['require', 'react-native'];
  private readonly folder = mkdtempSync(join(tmpdir(), 'norvo-phone-'));
  private readonly outside = { network: { fetch, AbortController, WebSocket } };
  private platform: LocalPlatform | null = null;
  private isOver = false;

  // Not in `setup`, which Jest calls only after it has run the set-up files.
  constructor(...args: ConstructorParameters<typeof TestEnvironment>) {
    super(...args);
    this.global.outside = this.outside;
    // The engine never stops, and one of its timers would crash the worker if it fired after the last test.
    for (const [name, start] of Object.entries({ setTimeout, setInterval })) {
      this.global[name] = (run: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) =>
        start(() => this.isOver || run(...args), ms).unref();
    }
  }

  override async setup(): Promise<void> {
    await super.setup();
    // A plain import would compile the platform with the phone's Babel preset.
    const { startLocalPlatform }: typeof import('../../local-platform') = requireTypeScript(
      '../../local-platform/index.ts',
      __filename,
    );
    this.platform = await startLocalPlatform({ folder: this.folder, withLongConversations: true });
    Object.assign(this.outside, { platform: this.platform });
  }

  async handleTestEvent({ name }: { name: string }): Promise<void> {
    if (name !== 'run_finish') return;
    this.isOver = true;
    await this.platform?.close();
    await new Promise((resolve) => setTimeout(resolve, CLOSING_MS));
  }

  override async teardown(): Promise<void> {
    await super.teardown();
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 10 });
  }
}

/** The platform as its callers see it: everything that lasts while the server behind it is closed and opened again. */
import type { KeyObject } from 'node:crypto';
import { type LocalMachine, SIMULATE_CONDITION, type StartMachine } from '../contract';
import { daemonNews } from '../desktop/commands/daemon';
import type { ClientEvent } from './clientEvents';
import { createFaults, type Faults } from './faults';
import type { LocalListener } from './machines';
import { type OpenServer, openServer } from './openServer';
import { createSocketGate } from './socketGate';
import type { TokenLives } from './tokens';

export type PlatformOptions = {
  /** Defaults to 0, which takes any free port. */
  port?: number;
  /** The folder for the platform's state and the machine's files. */
  folder?: string;
  /** The folder of the built web app. */
  webFolder?: string;
  /** Build settings that replace the web app's own, such as another edition. */
  buildSettings?: Record<string, string>;
  /** Whether the web app treats this server as an official cloud, and so offers the account's page for payments. */
  isOfficialCloud?: boolean;
  withLongConversations?: boolean;
  /** Whether the second machine exists from the start, and not only once it was switched on. */
  withLaptop?: boolean;
  tokens?: Partial<TokenLives>;
  /** Replaces the ready-made account. */
  account?: { email: string; password: string };
  /** A private Ed25519 key, with which the server then signs and publishes defaults, as private servers may. */
  clientConfigKey?: KeyObject;
  log?: (line: string) => void;
};

export type LocalPlatform = {
  readonly url: string;
  readonly port: number;
  /**
   * Opens the app as a window of the desktop host. The address contains the secret that gives access to the machine.
   */
  readonly desktopUrl: string;
  readonly account: { email: string; password: string; userId: string };
  readonly machine: LocalMachine;
  /** Switches the owner's second machine on or off, and returns it. It is listed once it has been on. */
  switchLaptop(on: boolean): Promise<LocalMachine>;
  readonly faults: Pick<Faults, 'cause' | 'clear' | 'standing'>;
  /** All telemetry events that clients have sent since the platform started. */
  readonly clientEvents: readonly ClientEvent[];
  /** Subscribes to the events for the desktop host on this machine. Returns the function that unsubscribes. */
  onLocalEvent(listener: LocalListener): () => void;
  /** Closes the server and opens it again on the same port with the same state. */
  restart(): Promise<void>;
  close(): Promise<void>;
};

const HOUR_MS = 3_600_000;
const TOKEN_LIVES: TokenLives = { accessMs: HOUR_MS, refreshMs: 60 * 24 * HOUR_MS };

export async function startPlatform(
  options: PlatformOptions,
  startMachine: StartMachine,
): Promise<LocalPlatform> {
  const clientEvents: ClientEvent[] = [];
  const listeners = new Set<LocalListener>();
  const localEvents = {
    emit: (channel: string, payload: unknown) => {
      for (const listener of listeners) listener(channel, payload);
    },
    subscribe: (listener: LocalListener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };

  const gate = createSocketGate();
  const faults = createFaults({
    dropSockets: (how) => (how === 'network' ? gate.cut() : server.realtime.disconnect()),
    stallSockets: (stalled) => (stalled ? gate.stall() : gate.release()),
    expireTokens: () => server.tokens.replaceKey(),
    announceMachine: () => server.machines.announce(),
    simulateMachine: (params) => {
      const { machine } = server.machines;
      return machine.call({ scope: machine.id, method: SIMULATE_CONDITION, params });
    },
    announceDaemon: () => {
      const { source } = server.machines.machine.browser;
      for (const { event, payload } of daemonNews(faults.standing.desktop, source)) {
        localEvents.emit(event, payload);
      }
    },
    restart: () => restart(),
  });

  const open = (port: number): Promise<OpenServer> =>
    openServer({
      port,
      folder: options.folder ?? '.local-platform',
      webFolder: options.webFolder,
      buildSettings: options.buildSettings ?? {},
      isOfficialCloud: options.isOfficialCloud ?? false,
      withLongConversations: options.withLongConversations ?? false,
      withLaptop: options.withLaptop ?? false,
      tokens: { ...TOKEN_LIVES, ...options.tokens },
      account: options.account,
      clientConfigKey: options.clientConfigKey,
      startMachine,
      gate,
      faults,
      clientEvents,
      localEvents,
      log: options.log ?? (() => {}),
    });

  let server = await open(options.port ?? 0);
  const restart = async () => {
    await server.close();
    server = await open(server.port);
  };

  return {
    url: `http://127.0.0.1:${server.port}`,
    port: server.port,
    desktopUrl: `http://127.0.0.1:${server.port}/desktop?secret=${server.desktopSecret}`,
    get account() {
      return server.account;
    },
    get machine() {
      return server.machines.machine;
    },
    switchLaptop: (on) => server.machines.switchLaptop(on),
    faults,
    clientEvents,
    onLocalEvent: localEvents.subscribe,
    restart,
    close: () => server.close(),
  };
}

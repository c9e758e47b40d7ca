/** A platform with a minimal machine, for the tests of the server. */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io, type Socket } from 'socket.io-client';
import {
  type ClientPush,
  type OfferFile,
  OperationError,
  type StartMachine,
  UNKNOWN_OPERATION,
} from '../contract';
import { type LocalPlatform, type PlatformOptions, startPlatform } from './platform';

export const MACHINE_ID = 'machine-1';
/**
 * The one session that the machine claims as its own; `ownsSession` denies others.
 */
export const SESSION_ID = 'session-1';

export type TestPlatform = {
  platform: LocalPlatform;
  /** Sends events from the machine to the clients. */
  push: ClientPush;
  /** Offers a file from the machine. */
  relay: OfferFile;
  /**
   * What the platform has logged. It stays empty if the options bring their own `log`, which then
   * takes the place of the collecting one.
   */
  lines: string[];
  /** The operations that the machine has run. */
  ran: string[];
  /** Sends a request as the platform's own account, unless a token is given. Null sends none. */
  request(
    method: string,
    path: string,
    body?: unknown,
    token?: string | null,
  ): Promise<{ status: number; body: unknown }>;
  signIn(): Promise<{ accessToken: string; refreshToken: string; userId: string }>;
  /** Connects a socket, and records everything that is pushed to it. */
  connect(token?: string): Promise<TestClient>;
  end(): Promise<void>;
};

export type TestClient = { socket: Socket; pushed: [event: string, payload: unknown][] };

export async function startTestPlatform(options: PlatformOptions = {}): Promise<TestPlatform> {
  // A folder given by the test outlives `end`, so that a second platform can be started on the
  // same data; a temporary one is deleted there.
  const folder = options.folder ?? (await mkdtemp(join(tmpdir(), 'platform-')));
  const sockets: Socket[] = [];
  const lines: string[] = [];
  const ran: string[] = [];
  let push: ClientPush | undefined;
  let relay: OfferFile | undefined;

  const startMachine: StartMachine = async ({ store, ...machine }) => {
    // Keeps the machine's two channels for the test, which can use them only after this function
    // has run.
    ({ push, relay } = machine);
    // Read from the store at each call, so `row` shows the latest metadata. Without a stored name
    // the version is 1, and the first `setMetadata` makes it 2.
    const name = () => store.get<{ text: string; version: number }>('name') ?? { text: '{}', version: 1 };
    const row = () => ({
      id: MACHINE_ID,
      seq: 1,
      createdAt: 1,
      updatedAt: 1,
      active: true,
      activeAt: 1,
      metadata: name().text,
      metadataVersion: name().version,
      hostState: null,
      hostStateVersion: 0,
    });
    return {
      id: MACHINE_ID,
      row,
      setMetadata(text) {
        store.set('name', { text, version: name().version + 1 });
        return row();
      },
      ownsSession: (id) => id === SESSION_ID,
      browser: { source: 'panes', panes: () => [], run: () => ({ presentationRevision: 0 }) },
      hostUpdate: () => ({
        target: { machineId: MACHINE_ID },
        installedVersion: '1',
        availableVersion: '1',
        updateAvailable: false,
        operation: null,
      }),
      startHostUpdate: () => false,
      async call({ scope, method, params }) {
        // Recorded before the outcome is known, so refused and unknown operations are in `ran`
        // too.
        ran.push(method);
        if (method === 'echo') return { scope, params };
        if (method === 'refuse') throw new OperationError('Not today');
        throw new OperationError(UNKNOWN_OPERATION);
      },
      async close() {},
    };
  };

  // The order of the spread decides: options may replace `log`, but `folder` comes last, since it
  // also covers the case in which none was given.
  const platform = await startPlatform({ log: (line) => lines.push(line), ...options, folder }, startMachine);
  const request: TestPlatform['request'] = async (method, path, body, token) => {
    // Undefined signs in anew for each request, while null sends no header. `signIn` itself must
    // pass null, or the two functions would call each other endlessly.
    const bearer = token === undefined ? (await signIn()).accessToken : token;
    const response = await fetch(platform.url + path, {
      method,
      headers: {
        ...(bearer && { Authorization: `Bearer ${bearer}` }),
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
      },
      body: JSON.stringify(body),
    });
    // Parsed only if the content type is exactly "application/json"; with a charset added, the
    // body would stay text.
    const text = await response.text();
    return {
      status: response.status,
      body: response.headers.get('content-type') === 'application/json' ? JSON.parse(text) : text,
    };
  };
  const signIn: TestPlatform['signIn'] = async () => {
    const { email, password } = platform.account;
    const { body } = await request('POST', '/v1/auth/login', { email, password }, null);
    return body as Awaited<ReturnType<TestPlatform['signIn']>>;
  };

  return {
    platform,
    // A getter, so that the variable is read at the time of use and not copied when this object is
    // made.
    get push(): ClientPush {
      if (!push) throw new Error('The machine has not started');
      return push;
    },
    relay: (file, mime) => {
      if (!relay) throw new Error('The machine has not started');
      return relay(file, mime);
    },
    lines,
    ran,
    request,
    signIn,
    async connect(token?: string) {
      // `forceNew` gives each client a connection of its own, even to the same address. The short
      // delay lets tests of reconnecting go on after milliseconds instead of the library's default
      // of about a second.
      const socket = io(platform.url, {
        path: '/v1/updates',
        auth: { token: token ?? (await signIn()).accessToken },
        transports: ['websocket', 'polling'],
        reconnectionDelay: 10,
        forceNew: true,
      });
      // Registered before the outcome is known, so that `end` also stops a socket whose connection
      // was refused and that might try again.
      sockets.push(socket);
      const pushed: TestClient['pushed'] = [];
      // Listens before the connection is up, so that events pushed right after connecting aren't
      // missed.
      socket.onAny((event: string, payload: unknown) => pushed.push([event, payload]));
      await new Promise<void>((resolve, reject) => {
        socket.once('connect', resolve);
        socket.once('connect_error', reject);
      });
      return { socket, pushed };
    },
    async end() {
      // Sockets go first, as they would otherwise try to reconnect to the closing platform. The
      // folder is removed last, when the platform has closed.
      for (const socket of sockets) socket.disconnect();
      await platform.close();
      if (!options.folder) await rm(folder, { recursive: true, maxRetries: 10 });
    },
  };
}

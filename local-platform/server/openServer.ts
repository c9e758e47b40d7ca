/** One run of the server, from opening its port to closing its record file. */
import type { KeyObject } from 'node:crypto';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { StartMachine } from '../contract';
import { openRecordStore } from '../store';
import { openAccounts } from './accounts';
import { openBalance, takesPayments } from './balance';
import type { ClientEvent } from './clientEvents';
import { openConnections } from './connections';
import { DICTATION_PATH, openDictation } from './dictation';
import type { Faults } from './faults';
import { openHosted } from './hosted';
import { keptSecret } from './keptSecret';
import { connectMachines, type LocalListener } from './machines';
import { admit, mayTalk } from './origins';
import { openPeople } from './people';
import { createPushes } from './pushes';
import { openRealtime, type SignedIn, SOCKET_PATH } from './realtime';
import { createRelay } from './relay';
import { requestHandler } from './requests';
import { allRoutes } from './routes';
import { ROOMS_PATH } from './routes/rooms';
import type { SocketGate } from './socketGate';
import { seedTodos } from './starterTodos';
import { openTokens, type TokenLives } from './tokens';
import { webApp } from './webApp';

const READY_MADE_EMAIL = 'you@norvo.example';

export type ServerOptions = {
  port: number;
  folder: string;
  webFolder?: string;
  buildSettings: Record<string, string>;
  isOfficialCloud: boolean;
  withLongConversations: boolean;
  withLaptop: boolean;
  tokens: TokenLives;
  account?: { email: string; password: string };
  clientConfigKey?: KeyObject;
  startMachine: StartMachine;
  gate: SocketGate;
  faults: Faults;
  clientEvents: ClientEvent[];
  localEvents: { emit: LocalListener; subscribe(listener: LocalListener): () => void };
  log: (line: string) => void;
};

export type OpenServer = Awaited<ReturnType<typeof openServer>>;

export async function openServer(options: ServerOptions) {
  // Open the port first: a second platform that finds it in use must not touch the record file of the running one.
  const http = createServer();
  const port = await listen(http, options.port);
  const opening = openRooms(options, `http://127.0.0.1:${port}`);

  http.on('request', async (request, response) => {
    if (!admit(request, response)) return;
    const { realtime, answer } = await opening;
    await (isForSocket(request.url) ? realtime.request(request, response) : answer(request, response));
  });
  http.on('upgrade', async (request, connection, head) => {
    connection.on('error', () => connection.destroy());
    const { realtime, dictation } = await opening;
    const { host, origin } = request.headers;
    const stream = isForSocket(request.url) ? realtime : request.url === DICTATION_PATH ? dictation : null;
    if (stream && mayTalk(host, origin)) await stream.upgrade(request, connection, head);
    else connection.destroy();
  });

  const rooms = await opening.catch((error: unknown) => {
    http.close();
    throw error;
  });
  return {
    port,
    ...rooms,
    async close(): Promise<void> {
      const closed = new Promise((resolve) => http.close(resolve));
      await rooms.realtime.close();
      http.closeAllConnections();
      await closed;
      await rooms.close();
    },
  };
}

async function openRooms(options: ServerOptions, origin: string) {
  const { folder, webFolder, gate, faults, clientEvents, localEvents, log } = options;
  const store = openRecordStore(join(folder, 'records.jsonl'));
  const accounts = openAccounts(store);
  const tokens = openTokens(store, options.tokens);
  const { email, password } = options.account ?? {
    email: READY_MADE_EMAIL,
    password: keptSecret(join(folder, 'password'), 9),
  };
  const desktopSecret = keptSecret(join(folder, 'desktop-secret'), 18);
  const owner = await accounts.ensure(email, password);
  const { userId } = owner;

  const authenticate = (token: unknown): SignedIn | null => {
    const signedIn =
      typeof token === 'string' && !faults.takeTokenRefusal() ? tokens.readAccess(token) : null;
    return signedIn && accounts.get(signedIn.userId) ? signedIn : null;
  };
  const realtime = openRealtime({ gate, authenticate, machines: () => machines });
  const dictation = openDictation({ gate, authenticate, faults });
  const pushes = createPushes({ store, faults: faults.standing, deliver: realtime.send });
  seedTodos({ store, pushes }, userId, Date.now());
  const connections = openConnections(store, accounts);
  const people = openPeople({ store, accounts, connections, pushes });
  people.settle(owner);
  const relay = createRelay(origin);
  const machines = await connectMachines({
    startMachine: options.startMachine,
    store,
    folder,
    withLongConversations: options.withLongConversations,
    withLaptop: options.withLaptop,
    ownerId: userId,
    relay: relay.offer,
    roomsUrl: `${origin.replace('http', 'ws')}${ROOMS_PATH}`,
    vendorUrl: `${origin}/vendor`,
    pushes,
    faults,
    onLocalEvent: localEvents.emit,
    log,
  });

  const balance = openBalance(store);
  const billed = takesPayments(options.buildSettings.NORVO_BUILD_VARIANT);
  const hosted = await openHosted({ store, machines, balance, ownerId: userId, origin, billed });

  const routes = allRoutes({
    balance,
    hosted,
    store,
    origin,
    accounts,
    connections,
    people,
    tokens,
    pushes,
    machines,
    relay,
    faults,
    clientEvents,
    onLocalEvent: localEvents.subscribe,
    disconnect: realtime.disconnect,
    desktopSecret,
    clientConfigKey: options.clientConfigKey,
    log,
  });
  const cloudSettings = options.isOfficialCloud && {
    NORVO_CLOUD_CN_URL: origin,
    // The other name of this machine, under which the desktop host's window opens.
    NORVO_CLOUD_GLOBAL_URL: origin.replace('127.0.0.1', 'localhost'),
  };
  const web = webFolder ? webApp(webFolder, { ...cloudSettings, ...options.buildSettings }) : null;

  return {
    account: { email, password, userId },
    desktopSecret,
    tokens,
    machines,
    realtime,
    dictation,
    answer: requestHandler({ routes, web, authenticate, faults, log }),
    async close(): Promise<void> {
      pushes.close();
      await hosted.close();
      await machines.close();
      await store.close();
    },
  };
}

function listen(http: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    http.once('error', reject);
    http.listen(port, '127.0.0.1', () => resolve((http.address() as AddressInfo).port));
  });
}

const isForSocket = (url = '') => url.startsWith(`${SOCKET_PATH}/`) || url.startsWith(`${SOCKET_PATH}?`);

/** The clients' sockets: who may open one, the events that it receives, and the calls that it makes. */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { type DefaultEventsMap, Server, type Socket } from 'socket.io';
import { z } from 'zod';
import type { Machines } from './machines';
import type { SocketGate } from './socketGate';

export type SignedIn = { userId: string; expiresAt: number };

type ClientData = {
  signedIn: SignedIn;
  /** The sessions that the client shows. Undefined until the client reports them. */
  watched?: ReadonlySet<string>;
};

export type Realtime = ReturnType<typeof openRealtime>;

export const SOCKET_PATH = '/v1/updates';

const CAPABILITIES = ['auth.update.v1', 'session-interest.v1'];
/** Large enough for attachments, which are sent within calls. */
const MESSAGE_MAX_BYTES = 64 * 1024 * 1024;
const NEAR_EXPIRY_MS = 60_000;
/** The longest delay that a timer supports. */
const TIMER_MAX_MS = 2 ** 31 - 1;

const InterestSchema = z.object({ sessionIds: z.array(z.string()) });
const StreamedPieceSchema = z.object({ sid: z.string(), transient: z.literal(true) });

export function openRealtime({
  gate,
  authenticate,
  machines,
}: {
  gate: SocketGate;
  authenticate: (token: unknown) => SignedIn | null;
  machines: () => Machines;
}) {
  const io = new Server<DefaultEventsMap, DefaultEventsMap, DefaultEventsMap, ClientData>({
    path: SOCKET_PATH,
    serveClient: false,
    maxHttpBufferSize: MESSAGE_MAX_BYTES,
  });
  // The engine needs a server, but this one never listens: requests reach the engine through the gate.
  io.attach(createServer());

  io.use((socket, next) => {
    const { token } = socket.handshake.auth;
    const signedIn = authenticate(token);
    if (signedIn) socket.data.signedIn = signedIn;
    next(signedIn ? undefined : new Error(`${token ? 'Invalid' : 'Missing'} authentication token`));
  });

  io.on('connection', (socket) => {
    let { signedIn } = socket.data;
    let endWatch = watchExpiry(socket, signedIn);
    socket.once('disconnect', () => endWatch());
    socket.join(signedIn.userId);
    socket.emit('server:capabilities', { capabilities: CAPABILITIES });

    const answer = (event: string, reply: (payload: unknown) => unknown) =>
      socket.on(event, async (payload: unknown, acknowledge?: unknown) => {
        const result = await reply(payload);
        if (typeof acknowledge === 'function') acknowledge(result);
      });

    answer('ping', () => ({ ok: true }));
    answer('session-interest', (payload) => {
      const interest = InterestSchema.safeParse(payload);
      if (!interest.success) return { ok: false, error: 'Invalid session interest' };
      socket.data.watched = new Set(interest.data.sessionIds);
      return { ok: true };
    });
    answer('rpc-call', (call) => machines().call(signedIn.userId, call));
    answer('machine-update-metadata', (change) => machines().changeMetadata(signedIn.userId, change));
    answer('auth:update', (payload) => {
      const next = authenticate((payload as { token?: unknown } | null)?.token);
      if (next?.userId !== signedIn.userId) return { ok: false, error: 'Invalid authentication token' };
      endWatch();
      signedIn = next;
      endWatch = watchExpiry(socket, next);
      return { ok: true };
    });
  });

  return {
    /** Clients that show other sessions don't receive the pieces of a live stream. */
    send(userId: string, event: string, payload: unknown): void {
      const piece = StreamedPieceSchema.safeParse(payload).data;
      if (!piece) {
        io.to(userId).emit(event, payload);
        return;
      }
      for (const socket of io.sockets.sockets.values()) {
        const { signedIn, watched } = socket.data;
        if (signedIn.userId === userId && watched?.has(piece.sid) !== false) socket.emit(event, payload);
      }
    },

    async request(request: IncomingMessage, response: ServerResponse): Promise<void> {
      await gate.enter(request.socket, response);
      if (!request.socket.destroyed) io.engine.handleRequest(request, response);
    },

    async upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): Promise<void> {
      await gate.enter(connection, connection);
      if (!connection.destroyed) io.engine.handleUpgrade(request, connection, head);
    },

    /** After this kind of disconnect, the client library doesn't reconnect by itself. */
    disconnect(userId?: string): void {
      (userId ? io.in(userId) : io).disconnectSockets(true);
    },

    async close(): Promise<void> {
      await io.close();
      gate.cut();
    },
  };
}

/** Warns the client before its token expires, and disconnects it when the token expires. */
function watchExpiry(socket: Socket, { expiresAt }: SignedIn): () => void {
  const leftMs = Math.min(expiresAt - Date.now(), TIMER_MAX_MS);
  const warning = setTimeout(
    () => socket.emit('token:near-expiry'),
    leftMs - Math.min(NEAR_EXPIRY_MS, leftMs / 4),
  );
  const end = setTimeout(() => socket.disconnect(true), leftMs);
  return () => {
    clearTimeout(warning);
    clearTimeout(end);
  };
}

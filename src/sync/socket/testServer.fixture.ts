/** A small real server for the tests of the connection. */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Server, type ServerOptions, type Socket } from 'socket.io';
import { encodeBase64 } from '@/encryption/base64';

export type TestServer = Awaited<ReturnType<typeof startTestServer>>;

/** Long enough that no heartbeat of its own ever counts as traffic. */
const NO_HEARTBEAT_MS = 3_600_000;

export async function startTestServer(options: Partial<ServerOptions> = {}) {
  const http = createServer();
  const io = new Server(http, { path: '/v1/updates', pingInterval: NO_HEARTBEAT_MS, ...options });
  const server = {
    io,
    endpoint: '',
    /** What each connection was opened with. */
    handshakes: [] as Record<string, unknown>[],
    refusedTokens: new Set<unknown>(),
    pings: 0,
    isMute: false,
    nextClient: async (): Promise<Socket> => (await once(io, 'connection'))[0],
    close: () => io.close(),
  };

  io.use((socket, next) => {
    const { auth } = socket.handshake;
    server.handshakes.push(auth);
    next(server.refusedTokens.has(auth.token) ? new Error('Invalid authentication token') : undefined);
  });
  io.on('connection', (socket) => {
    socket.on('ping', (_payload, acknowledge) => {
      server.pings += 1;
      if (!server.isMute) acknowledge();
    });
    socket.on('echo', (payload, acknowledge) => acknowledge(payload));
  });

  await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve));
  server.endpoint = `http://127.0.0.1:${(http.address() as AddressInfo).port}`;
  return server;
}

export function accessToken(subject: string, serial = 1): string {
  const claims = encodeBase64(new TextEncoder().encode(JSON.stringify({ sub: subject })), 'base64url');
  return `header.${claims}.${serial}`;
}

/** The phone's loopback server, as Node.js has it. */
import { createServer, type ServerResponse } from 'node:http';
import type { FileStreamModule, ProxyRequest } from './fileStreamModule';

/**
 * Each request gets a running number as its uuid, under which its response waits until a
 * listener's answer arrives or the connection closes.
 */
export function createLoopbackServer(): Required<FileStreamModule> {
  const routes = new Set<string>();
  const listeners = new Set<(request: ProxyRequest) => void>();
  const responses = new Map<string, ServerResponse>();
  let requests = 0;

  const server = createServer(({ url = '', method = '', headers }, response) => {
    // The query doesn't count for the match: "/a?x=1" finds the route "/a", but the listeners get
    // the whole path.
    if (!routes.has(url.replace(/\?.*/, ''))) return response.writeHead(404).end();
    requests += 1;
    const uuid = String(requests);
    responses.set(uuid, response);
    // After this, answers to the uuid throw in `responseTo`.
    response.once('close', () => responses.delete(uuid));
    const named = Object.entries(headers).map(([name, value]) => [name, String(value)]);
    for (const listener of listeners)
      listener({ uuid, path: url, method, headers: Object.fromEntries(named) });
  });

  const responseTo = (uuid: string) => {
    const response = responses.get(uuid);
    if (!response) throw new Error('The player has gone');
    return response;
  };

  return {
    start: (port) =>
      new Promise((resolve) => {
        // A failure to listen, such as a port in use, resolves with `ok: false` instead of
        // rejecting.
        const fail = (error: Error) => resolve({ ok: false, error: error.message });
        server.once('error', fail);
        server.listen(port, '127.0.0.1', () => {
          server.off('error', fail);
          resolve({ ok: true, port });
        });
      }),
    stop: async () => {
      // `close` waits for open connections, so a player still reading would hold it up.
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      routes.clear();
    },
    addRoute: (path) => routes.add(path),
    addListener: (_event, listener) => {
      listeners.add(listener);
      return { remove: () => listeners.delete(listener) };
    },
    respond: (uuid, status, statusText, headers, body) => {
      const response = responseTo(uuid);
      // A status can't be sent twice, so a begun response is cut off instead.
      if (response.headersSent) response.destroy();
      else response.writeHead(status, statusText, headers).end(body);
    },
    beginResponse: (uuid, status, statusText, headers) =>
      responseTo(uuid).writeHead(status, statusText, headers),
    appendResponse: (uuid, bytes) =>
      new Promise<void>((resolve, reject) => {
        // The callback paces the caller. If the player has gone, the throw inside this executor
        // becomes a rejection.
        responseTo(uuid).write(bytes, (error) => (error ? reject(error) : resolve()));
      }),
    endResponse: (uuid) => responseTo(uuid).end(),
  };
}

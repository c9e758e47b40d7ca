/** Who may talk to a server that is reachable from this computer alone, yet from every web page open on it. */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { isIP } from 'node:net';
import { Refusal } from './http';

export function isLoopbackOrigin(origin: string): boolean {
  return /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);
}

/**
 * A foreign page can't pass for one of ours: neither from its own origin, nor by pointing a name of its own at
 * 127.0.0.1. An emulated phone comes by an address of its own, and names that as its origin.
 */
export function mayTalk(host: string | undefined, origin: string | undefined): boolean {
  const name = host?.replace(/:\d+$/, '').replace(/^\[|\]$/g, '') ?? '';
  const here = name === 'localhost' || isIP(name) !== 0;
  return here && (!origin || isLoopbackOrigin(origin) || origin === `http://${host}`);
}

/** Turns foreign pages away and lets our own come from the bundler's port; false when the answer is already out. */
export function admit(request: IncomingMessage, response: ServerResponse): boolean {
  const { origin, host } = request.headers;
  if (!mayTalk(host, origin)) {
    response.writeHead(403).end();
    return false;
  }
  if (!origin) return true;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Expose-Headers', '*');
  response.setHeader('Vary', 'Origin');
  if (request.method !== 'OPTIONS') return true;
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE');
  response.setHeader(
    'Access-Control-Allow-Headers',
    request.headers['access-control-request-headers'] ?? '*',
  );
  response.writeHead(204).end();
  return false;
}

/** Pages of other ports on this computer may talk to the server, but neither use the machine nor cause faults. */
export function refuseOtherPages({ origin, host }: IncomingHttpHeaders): void {
  // Browsers leave the origin out only where a page reads from its own server, or can't read the answer.
  if (origin && origin !== `http://${host}`) throw new Refusal(403, { error: 'Only for the app itself' });
}

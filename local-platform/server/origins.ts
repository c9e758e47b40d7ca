/** Decides who may use a server that only this computer can reach, but every web page that is open on it. */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { isIP } from 'node:net';
import { Refusal } from './http';

export function isLoopbackOrigin(origin: string): boolean {
  return /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);
}

/**
 * A foreign page can't pass for one of ours: neither with its own origin, nor by pointing a domain of its own at
 * 127.0.0.1. An emulated phone connects to a special address, and sends that as its origin.
 */
export function mayTalk(host: string | undefined, origin: string | undefined): boolean {
  const name = host?.replace(/:\d+$/, '').replace(/^\[|\]$/g, '') ?? '';
  const here = name === 'localhost' || isIP(name) !== 0;
  return here && (!origin || isLoopbackOrigin(origin) || origin === `http://${host}`);
}

/**
 * Refuses foreign pages, and admits our own from the bundler's port. Returns false when it has sent the answer already.
 */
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

/** Pages from other ports on this computer may use the server, but neither the machine nor the faults. */
export function refuseOtherPages({ origin, host }: IncomingHttpHeaders): void {
  // Browsers omit the origin only where a page reads from its own server, or can't read the answer.
  if (origin && origin !== `http://${host}`) throw new Refusal(403, { error: 'Only for the app itself' });
}

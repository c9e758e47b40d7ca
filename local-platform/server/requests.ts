/** Handles an HTTP request from its arrival to its answer. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Faults, PlannedAnswer } from './faults';
import { findRoute, inertContent, json, Refusal, type Reply, type Route, readBody, send } from './http';
import type { webApp } from './webApp';

/**
 * The returned handler tries the routes first, then the web app, then answers 404. Planned faults
 * wrap this whole path, so they can replace an answer before or after the route has run.
 */
export function requestHandler({
  routes,
  web,
  authenticate,
  faults,
  log,
}: {
  routes: Route[];
  web: ReturnType<typeof webApp> | null;
  authenticate: (token: unknown) => { userId: string } | null;
  faults: Faults;
  log: (line: string) => void;
}) {
  const find = findRoute(routes);
  // Unanswered requests that were already logged, so that a client which polls one doesn't fill
  // the log.
  const missing = new Set<string>();

  const routed = async (request: IncomingMessage, { pathname, searchParams }: URL): Promise<Reply | null> => {
    const found = find(request.method, pathname);
    if (!found) return null;
    const { route, param } = found;
    // The body is read before the sign-in is checked, for open routes as well.
    const call = { query: searchParams, headers: request.headers, param, body: await readBody(request) };
    if ('open' in route) return route.open(call);
    const signedIn = authenticate(request.headers.authorization?.replace(/^Bearer /, ''));
    if (!signedIn) throw new Refusal(401, { error: 'Unauthorized' });
    return route.signedIn(call, signedIn.userId);
  };

  const otherwise = (
    { method = '', headers }: IncomingMessage,
    { pathname }: URL,
  ): Reply | Promise<Reply> => {
    // `GET /chat` may go to the web app, but `GET /v1/chat` and any POST get the JSON 404, so an
    // API client never receives a page in place of an error.
    const page = /^(GET|HEAD)$/.test(method) && !/^\/(v1|public)\//.test(pathname);
    if (web && page) return web(pathname, headers);
    const name = `${method} ${pathname}`;
    if (!missing.has(name)) log(`Nothing answers ${name}`);
    missing.add(name);
    return json({ error: 'Not found' }, 404);
  };

  const answer = async (request: IncomingMessage): Promise<Reply | null> => {
    const url = new URL(`http://127.0.0.1${request.url}`);
    // Refusals become replies in here, so `faults.answer` treats them like other answers. Other
    // errors pass through to the 500 below.
    const run = async () => {
      try {
        return (await routed(request, url)) ?? (await otherwise(request, url));
      } catch (error) {
        return refused(error);
      }
    };
    // Requests to `/faults` go round the faults, so a planned one can't block them.
    return url.pathname === '/faults' ? run() : faults.answer(url.pathname, run, plannedReply);
  };

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    try {
      const reply = await answer(request);
      // HEAD gets the headers without the body. A null reply means that the connection is to be
      // dropped.
      if (reply) await send(reply, response, request.method !== 'HEAD');
      // A browser itself repeats a request, even a POST, when a kept connection closes without a word.
      else request.socket.end('lost');
    } catch (error) {
      if (response.destroyed) return;
      log(`${request.method} ${request.url}: ${error instanceof Error ? error.stack : error}`);
      // Once the headers are out, the status can't change any more, so cutting the connection is
      // the only way left to signal the failure.
      if (response.headersSent) response.destroy();
      else response.writeHead(500).end();
    }
  };
}

/** Null drops the connection, and undefined leaves the request to its route. */
function plannedReply({ status, body, ran }: PlannedAnswer): Reply | null | undefined {
  // A plan without status and body loses the answer: on the first pass it lets the route run, and
  // afterwards it drops the connection, so the work is done but the client never hears of it.
  if (status === undefined && body === undefined) return ran ? null : undefined;
  // A text is sent as it is, even if it is broken JSON; other values are serialised. A plan with
  // only a status of 503 gives an empty 503.
  return typeof body === 'string' || body === undefined
    ? { status, headers: inertContent('text/plain; charset=utf-8'), body }
    : { ...json(body, status), headers: inertContent('application/json') };
}

function refused(error: unknown): Reply {
  if (error instanceof Refusal) return json(error.answer, error.status);
  // Ends in the handler's own catch, which logs the stack and answers 500.
  throw error;
}

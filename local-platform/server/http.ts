/** A minimal HTTP framework: a table of routes, and the requests and replies of their handlers. */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { z } from 'zod';

export type ApiRequest = {
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** JSON, or the fields of a form. Undefined when the request has no body. */
  body: unknown;
  /** The value of a path parameter, which the route names in braces. */
  param(name: string): string;
};

export type Reply = {
  status?: number;
  headers?: Record<string, string>;
  body?: string | Buffer | Readable;
  /** Runs after the reply was sent. */
  afterwards?: () => void;
};

/** Null leaves the request to the web app. */
type Handled = Reply | null | Promise<Reply | null>;

export type Route = { method: 'GET' | 'POST' | 'DELETE'; path: string } & (
  | { open: (request: ApiRequest) => Handled }
  | { signedIn: (request: ApiRequest, userId: string) => Handled }
);

/** Thrown anywhere in a handler to end the request with this reply. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    readonly answer: Record<string, unknown>,
  ) {
    super(`${status} ${JSON.stringify(answer)}`);
  }
}

const BODY_MAX_BYTES = 32 * 1024 * 1024;

export function json(value: unknown, status = 200): Reply {
  return { status, headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(value) };
}

export function checked<Schema extends z.ZodType>(schema: Schema, body: unknown): z.infer<Schema> {
  const result = schema.safeParse(body);
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  const message = `${issue?.path.join('.') || 'body'}: ${issue?.message}`;
  throw new Refusal(400, { error: 'Bad request', message });
}

/** Finds the first route that matches. */
export function findRoute(routes: readonly Route[]) {
  const table = routes.map((route) => ({
    route,
    pattern: new RegExp(`^${route.path.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`),
  }));
  return (requestedMethod: string | undefined, path: string) => {
    const method = requestedMethod === 'HEAD' ? 'GET' : requestedMethod;
    for (const { route, pattern } of table) {
      const match = route.method === method ? pattern.exec(path) : null;
      if (match) return { route, param: (name: string) => decodePart(match.groups?.[name] ?? '') };
    }
    return null;
  };
}

export function decodePart(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new Refusal(400, { error: 'Bad request', message: 'The address is not well formed' });
  }
}

export async function readBody(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  let bytes = 0;
  for await (const chunk of request) {
    bytes += chunk.length;
    if (bytes > BODY_MAX_BYTES) throw new Refusal(413, { error: 'The request is too large' });
    chunks.push(chunk);
  }
  if (bytes === 0) return undefined;
  const text = Buffer.concat(chunks).toString('utf8');
  // curl labels every body as a form.
  const form = request.headers['content-type']?.startsWith('application/x-www-form-urlencoded');
  if (form && !text.startsWith('{')) {
    return Object.fromEntries(new URLSearchParams(text));
  }
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal(400, { error: 'Bad request', message: 'The body is not JSON' });
  }
}

export async function send(reply: Reply, response: ServerResponse, withBody = true): Promise<void> {
  const { status = 200, headers = {}, body = '', afterwards } = reply;
  if (afterwards) response.once('close', afterwards);
  if (!(body instanceof Readable) && body.length > 0)
    response.setHeader('Content-Length', Buffer.byteLength(body));
  response.writeHead(status, headers);
  if (!withBody) response.end();
  else if (body instanceof Readable) await pipeline(body, response);
  else response.end(body);
}

/** Headers for content that the platform did not write. It must never run as a page or script of the app's origin. */
export function inertContent(type: string): Record<string, string> {
  return { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff', 'Content-Security-Policy': 'sandbox' };
}

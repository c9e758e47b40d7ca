/** Hands a client the bytes that a machine offers, at an address that nobody can guess and that needs no sign-in. */
import { randomUUID } from 'node:crypto';
import { inertContent, json, type Reply, type Route } from './http';

export type Relay = ReturnType<typeof createRelay>;

/** The oldest makes room. */
const MAX_OPEN_STREAMS = 32;

export function createRelay(origin: string) {
  const streams = new Map<string, { bytes: Buffer; mime: string }>();

  const route: Route = {
    method: 'GET',
    path: '/v1/relay/{id}',
    open: ({ param, headers }) => {
      const stream = streams.get(param('id'));
      return stream ? rangeOf(stream.bytes, stream.mime, headers.range) : json({ error: 'Not found' }, 404);
    },
  };

  return {
    route,
    offer(bytes: Buffer, mime: string): string {
      const id = randomUUID();
      streams.set(id, { bytes, mime });
      const [oldest = id] = streams.keys();
      if (streams.size > MAX_OPEN_STREAMS) streams.delete(oldest);
      return `${origin}/v1/relay/${id}`;
    },
  };
}

function rangeOf(bytes: Buffer, mime: string, range = ''): Reply {
  const headers = inertContent(mime);
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (from === undefined) return { headers, body: bytes };
  const start = Number(from);
  const end = Math.min(to ? Number(to) : bytes.length, bytes.length - 1);
  if (start > end) return { status: 416 };
  return {
    status: 206,
    headers: { ...headers, 'Content-Range': `bytes ${start}-${end}/${bytes.length}` },
    body: bytes.subarray(start, end + 1),
  };
}

/**
 * Serves the files that a machine offers to a client, each at an address that nobody can guess and that needs no
 * sign-in.
 */
import { randomUUID } from 'node:crypto';
import { closeSync, openSync, readSync, statSync } from 'node:fs';
import type { OfferedFile, OfferFile } from '../contract';
import { inertContent, json, type Reply, type Route } from './http';

export type Relay = ReturnType<typeof createRelay>;

/**
 * `version` is taken when the file is offered and compared at each request, so one address never
 * mixes the bytes of two states of a file.
 */
type Stream = { file: OfferedFile; mime: string; version: string };

/** When there are more, the oldest is closed. */
const MAX_OPEN_STREAMS = 32;

export function createRelay(origin: string) {
  // A map keeps the order of insertion, so its first key is the oldest offer.
  const streams = new Map<string, Stream>();

  const route: Route = {
    method: 'GET',
    path: '/v1/relay/{id}',
    open: ({ param, headers }) => {
      const stream = streams.get(param('id'));
      if (!stream) return json({ error: 'Not found' }, 404);
      if (versionOf(stream.file) !== stream.version) return json({ error: 'The file has changed' }, 412);
      return rangeOf(stream, headers.range);
    },
  };

  const offer: OfferFile = (file, mime) => {
    const id = randomUUID();
    streams.set(id, { file, mime, version: versionOf(file) });
    // The default only satisfies the type, since the map holds at least the new id. The 33rd offer
    // removes the first, whose address then answers 404.
    const [oldest = id] = streams.keys();
    if (streams.size > MAX_OPEN_STREAMS) streams.delete(oldest);
    return `${origin}/v1/relay/${id}`;
  };

  return { route, offer };
}

/** The version of a file on the disk. Bytes in memory never change. */
function versionOf(file: OfferedFile): string {
  if (typeof file !== 'string') return '';
  const stats = statSync(file, { throwIfNoEntry: false });
  // A file deleted after its offer becomes `gone`, which differs from the recorded size and time,
  // so the request ends with 412 instead of an exception.
  return stats ? `${stats.size} ${stats.mtimeMs}` : 'gone';
}

/**
 * Other forms, such as `bytes=-500` or several ranges, don't match and get the whole file with the
 * default status.
 */
function rangeOf({ file, mime }: Stream, range = ''): Reply {
  const headers = inertContent(mime);
  const size = typeof file === 'string' ? statSync(file).size : file.length;
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (from === undefined) return { headers, body: readBytes(file, 0, size) };
  const start = Number(from);
  // The last byte is inclusive. For 1000 bytes, `bytes=200-` gives min(1000, 999) = 999, so 800
  // bytes are read; a start of 1000 gives 416.
  const end = Math.min(to ? Number(to) : size, size - 1);
  if (start > end) return { status: 416 };
  return {
    status: 206,
    headers: { ...headers, 'Content-Range': `bytes ${start}-${end}/${size}` },
    body: readBytes(file, start, end + 1),
  };
}

function readBytes(file: OfferedFile, start: number, end: number): Buffer {
  if (typeof file !== 'string') return file.subarray(start, end);
  const bytes = Buffer.alloc(end - start);
  const handle = openSync(file, 'r');
  try {
    // A read may return fewer bytes than asked for, and the zeros left in the buffer must not be
    // sent.
    return bytes.subarray(0, readSync(handle, bytes, 0, bytes.length, start));
  } finally {
    closeSync(handle);
  }
}

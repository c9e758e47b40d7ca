/** Serves a built single-page app: files by their path, and the page at every other address. */
import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingHttpHeaders } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import { pageBridge, withPageBridge } from '../desktop/pageBridge';
import { decodePart, type Reply } from './http';

const TYPES = new Map([
  ['.html', 'text/html; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.json', 'application/json'],
  ['.map', 'application/json'],
  ['.svg', 'image/svg+xml'],
  ['.txt', 'text/plain; charset=utf-8'],
  ['.wasm', 'application/wasm'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.webp', 'image/webp'],
  ['.gif', 'image/gif'],
  ['.ico', 'image/x-icon'],
  ['.ttf', 'font/ttf'],
  ['.otf', 'font/otf'],
  ['.woff2', 'font/woff2'],
  ['.mp3', 'audio/mpeg'],
  ['.wav', 'audio/wav'],
  ['.mp4', 'video/mp4'],
]);
const COMPRESSIBLE = /^text\/|json|svg|wasm|font\/[ot]tf/;
const COMPRESS_FROM_BYTES = 1024;
/** The names of these files contain a hash of their content. */
const HASHED = '/_expo/';

/** The highest quality would take seconds for the entry bundle, and delay the first load. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
/** In order of preference. */
const ENCODINGS = [
  { name: 'br', compress: (content: Buffer) => promisify(brotliCompress)(content, BROTLI) },
  { name: 'gzip', compress: (content: Buffer) => promisify(gzip)(content) },
];

export function webApp(folder: string, buildSettings: Record<string, string> = {}) {
  const root = resolve(folder);
  const bridge = pageBridge(buildSettings);
  // The bridge is part of the page, so it is part of the page's version too.
  const bridgeTag = createHash('sha256').update(bridge).digest('hex').slice(0, 8);
  /** By path, version and encoding of the file, so that the bundle is compressed once and not at every load. */
  const compressed = new Map<string, Promise<Buffer>>();

  return async (pathname: string, headers: IncomingHttpHeaders): Promise<Reply> => {
    const requestedFile = join(root, decodePart(pathname));
    const hashed = pathname.startsWith(HASHED);
    const file =
      (requestedFile.startsWith(root + sep) && (await versionOf(requestedFile, bridgeTag))) ||
      // A missing bundle must not be answered with the page.
      (!hashed && (await versionOf(join(root, 'index.html'), bridgeTag)));
    if (!file) return { status: 404, body: hashed ? 'Not found' : `No web app in ${root}` };

    const type = TYPES.get(extname(file.path).toLowerCase()) ?? 'application/octet-stream';
    const replyHeaders: Record<string, string> = {
      'Content-Type': type,
      // A foreign site that frames the app could trick its user into allowing a command.
      'Content-Security-Policy': "frame-ancestors 'self'",
      'Cache-Control': hashed ? 'public, max-age=31536000, immutable' : 'no-cache',
      ETag: file.tag,
      Vary: 'Accept-Encoding',
    };
    if (headers['if-none-match'] === file.tag) return { status: 304, headers: replyHeaders };

    const worthIt = COMPRESSIBLE.test(type) && file.bytes >= COMPRESS_FROM_BYTES;
    const accepted = String(headers['accept-encoding']).split(/[\s,;]+/);
    const encoding = worthIt && ENCODINGS.find(({ name }) => accepted.includes(name));
    if (!encoding) return { headers: replyHeaders, body: await contentOf(file.path, bridge) };
    const key = `${file.path} ${file.tag} ${encoding.name}`;
    const body = compressed.get(key) ?? contentOf(file.path, bridge).then(encoding.compress);
    compressed.set(key, body);
    return { headers: { ...replyHeaders, 'Content-Encoding': encoding.name }, body: await body };
  };
}

async function versionOf(
  path: string,
  bridgeTag: string,
): Promise<{ path: string; bytes: number; tag: string } | null> {
  const found = await stat(path).catch(() => null);
  if (!found?.isFile()) return null;
  return { path, bytes: found.size, tag: `"${found.size}-${found.mtimeMs}-${bridgeTag}"` };
}

async function contentOf(path: string, bridge: string): Promise<Buffer> {
  const content = await readFile(path);
  return path.endsWith('.html') ? Buffer.from(withPageBridge(content.toString(), bridge)) : content;
}

/*
 * Serves a small built app from a temporary folder through a real platform and checks which
 * content, caching, compression and refusals a browser gets. The folder is filled before the
 * platform starts and removed after it has ended. All tests share that platform, including its
 * collected log lines.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestPlatform, type TestPlatform } from './testPlatform';

const folder = mkdtempSync(join(tmpdir(), 'web-'));
let running: TestPlatform;

beforeAll(async () => {
  mkdirSync(join(folder, 'dist/_expo'), { recursive: true });
  writeFileSync(join(folder, 'dist/index.html'), '<title>App</title>');
  // Over 2,000 bytes, since files below 1,024 are sent uncompressed. The `_expo` folder makes the
  // file count as one that never changes.
  writeFileSync(join(folder, 'dist/_expo/entry-1a2b.js'), `/* ${'x'.repeat(2000)} */`);
  // Lies beside the served folder, so a path that climbs out of `dist` would reach it.
  writeFileSync(join(folder, 'secret.txt'), 'secret');
  running = await startTestPlatform({ webFolder: join(folder, 'dist') });
});
afterAll(async () => {
  await running.end();
  rmSync(folder, { recursive: true, maxRetries: 10 });
});

/** Sends the path and headers unchanged, unlike `fetch`. */
function get(path: string, headers: Record<string, string> = {}) {
  return new Promise<{ status?: number; headers: Record<string, unknown>; text: string }>(
    (resolve, reject) => {
      // Connects to the loopback address whatever the `host` header says, so a test can pretend to
      // have reached the server under another name.
      request({ port: running.platform.port, host: '127.0.0.1', path, headers }, async (response) => {
        const chunks: Buffer[] = [];
        for await (const chunk of response) chunks.push(chunk);
        resolve({
          status: response.statusCode,
          headers: response.headers,
          text: Buffer.concat(chunks).toString(),
        });
      })
        .on('error', reject)
        .end();
    },
  );
}

test('every address of the app returns its page, while files, the API and the greeting keep their own content', async () => {
  const accept = 'text/html';
  // The second path looks like a file but matches none. The last two lead out of the folder, one
  // of them encoded, and must get the page instead of the secret.
  for (const path of ['/', '/session/a.b?x=1', '/%2e%2e/secret.txt', '/../secret.txt']) {
    const page = await get(path, { accept });
    expect([path, page.text, page.headers['cache-control']]).toEqual([
      path,
      '<title>App</title>',
      'no-cache',
    ]);
  }
  expect((await get('/', { accept: 'text/plain' })).text).toContain('Welcome to Pellu Server!');
  expect((await get('/v1/nothing', { accept })).status).toBe(404);
  expect((await get('/_expo/entry-gone.js')).status).toBe(404);
  // Compares the whole log so far, so a line caused by an earlier test in this file would break
  // it. The missing bundle file leaves none.
  expect(running.lines).toEqual(['Nothing answers GET /v1/nothing']);
});

test('the bundle is compressed and cached for good; the page is revalidated, and sent again when it has changed', async () => {
  const bundle = await get('/_expo/entry-1a2b.js', { 'accept-encoding': 'gzip' });
  expect(bundle.headers).toMatchObject({
    'content-encoding': 'gzip',
    'content-type': 'text/javascript; charset=utf-8',
    'cache-control': 'public, max-age=31536000, immutable',
  });
  // The tag comes from another address, "/x", but both are answered with the same page and so
  // share its version.
  expect(
    (await get('/', { accept: 'text/html', 'if-none-match': String((await get('/x')).headers.etag) })).status,
  ).toBe(304);
});

// The server's own preference decides, not the browser's order: "br" wins although it comes third
// in the first row. Weights such as "q=0.8" are split off and ignored.
test.each([
  ['gzip, deflate, br, zstd', 'br'],
  ['br;q=1.0,gzip;q=0.8', 'br'],
  ['gzip, deflate', 'gzip'],
  ['identity', undefined],
])('a browser that accepts "%s" gets the bundle as %s', async (accepted, encoding) => {
  const bundle = await fetch(`${running.platform.url}/_expo/entry-1a2b.js`, {
    headers: { 'accept-encoding': accepted },
  });
  expect(bundle.headers.get('content-encoding') ?? undefined).toBe(encoding);
  // `fetch` has already decompressed the body, so this also shows that the content matches the
  // announced encoding.
  expect(await bundle.text()).toContain('xxx');
});

// Origin and host are both examined: the last row sends no origin and is refused for its host
// alone.
test.each([
  ['a page of the bundler', { origin: 'http://localhost:8081' }, 200],
  ['an emulated phone', { host: '10.0.2.2:4100', origin: 'http://10.0.2.2:4100' }, 200],
  ['a foreign page', { origin: 'https://example.org' }, 403],
  ['a foreign name that points here', { host: 'example.org' }, 403],
])('%s is answered by what it is', async (_, headers, status) => {
  expect((await get('/public/edition', headers)).status).toBe(status);
});

test('no foreign site may frame the app, at any address', async () => {
  // Covers the page as the root, as a file requested by name, and as the answer to an address
  // without a file.
  for (const path of ['/', '/index.html', '/session/1']) {
    const { headers } = await get(path, { accept: 'text/html' });
    expect(headers['content-security-policy']).toContain("frame-ancestors 'self'");
  }
});

/*
 * Checks the search for a generated image in structured results and in raw logs, and the search
 * for a run's id. The tables fix which source wins when a value offers several, and two further
 * tests guard against endless loops, stack overflow and slow searches.
 */
import { expect, it } from 'vitest';
import { extractImageFromAny, extractImageFromLogs, extractRunId } from './extractImage';

/**
 * 8 characters times 30 make 240, above the 200 that a text must exceed to count as Base64. Its
 * first 200 alone are therefore no image.
 */
const BASE64 = 'iVBORw0K'.repeat(30);
const atPath = (path: string) => ({ kind: 'path', path, label: path });
const atAddress = (uri: string) => ({ kind: 'uri', uri, label: uri });

// An address wins over a path in the same object. Line breaks inside Base64 are removed, and a
// missing media type becomes image/png.
it.each<[unknown, unknown]>([
  [{ image_url: 'https://a.example/1', path: '/tmp/a.png' }, atAddress('https://a.example/1')],
  [
    JSON.stringify({ images: [{ data: BASE64, media_type: 'image/jpeg' }] }),
    { kind: 'uri', uri: `data:image/jpeg;base64,${BASE64}` },
  ],
  [{ source: { type: 'base64', data: BASE64 } }, { kind: 'uri', uri: `data:image/png;base64,${BASE64}` }],
  [{ output: [{ text: 'done' }, { file_path: '/tmp/a.PNG?v=2' }] }, atPath('/tmp/a.PNG?v=2')],
  [`${BASE64.slice(0, 100)}\n${BASE64.slice(100)}`, { kind: 'uri', uri: `data:image/png;base64,${BASE64}` }],
  [{ data: BASE64.slice(0, 200), path: 'notes.txt' }, null],
  ['data:text/html;base64,AAAA', null],
  [null, null],
])('finds the image in %j', (result, image) => {
  expect(extractImageFromAny(result)).toEqual(image);
});

it('ends on a circle, and on what is nested deeper than the stack', () => {
  const circle: Record<string, unknown> = {};
  circle.output = circle;
  expect(extractImageFromAny(circle)).toBeNull();
  let nested: unknown = { path: '/a.png' };
  // Recursion would overflow the stack at this depth; the search keeps its own list of waiting
  // values.
  for (let depth = 0; depth < 200_000; depth++) nested = [nested];
  expect(extractImageFromAny(nested)).toEqual(atPath('/a.png'));
});

// Two JSON records in one log don't parse as one, so the fourth row is found by the search for a
// path, while the fifth is parsed as an object.
it.each([
  ['queued\nsaved image: /tmp/out/cat.png\n', atPath('/tmp/out/cat.png')],
  ['文件路径：/tmp/my cat.webp ok', atPath('/tmp/my cat.webp')],
  ['URL: https://a.example/1?x=/b.png', atAddress('https://a.example/1?x=/b.png')],
  ['{"a":1}\n{"path":"/x/b.png"}', atPath('/x/b.png')],
  ['{"a":1,\n"path":"/x/b.png"}', atPath('/x/b.png')],
  ['uploaded to https://a.example/c.png', atAddress('https://a.example/c.png')],
  ['see https://a.example/c.html', null],
  ['got data:image/png;base64,AAAA==', { kind: 'uri', uri: 'data:image/png;base64,AAAA==' }],
])('finds the image in the log %j', (log, image) => {
  expect(extractImageFromLogs(log)).toEqual(image);
});

it('reads a line of slashes once', () => {
  const startedAt = performance.now();
  // The only extension ends before the first mark, so the line is given up after a single search
  // for the mark.
  expect(extractImageFromLogs(`a.png ${'saved image/'.repeat(100_000)}`)).toBeNull();
  // It took minutes when each slash was followed to the end of the line.
  expect(performance.now() - startedAt).toBeLessThan(2000);
});

// If both spellings are present, run_id comes before runId.
it.each<[unknown, string | null]>([
  ['run_id=abc-123 queued', 'abc-123'],
  ['{"runId":"r_1"}', 'r_1'],
  [{ run_id: 'r2', runId: 'r3' }, 'r2'],
  ['no run', null],
])('reads the run of %j', (result, id) => {
  expect(extractRunId(result)).toBe(id);
});

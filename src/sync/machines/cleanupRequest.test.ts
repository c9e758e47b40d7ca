/*
 * Checks the message that asks an agent to free disk space: a request line, the instructions, then
 * a fenced JSON payload. The payload is parsed back, so its values are compared apart from their
 * layout.
 */
import { expect, test } from 'vitest';
import { buildCleanupRequest, type CleanupCandidate } from './cleanupRequest';

const worst = { label: 'Data', path: '/data', freeBytes: 1_050_000_000, totalBytes: 5e11 };
const candidate: CleanupCandidate = { id: 'c', owner: 'external', path: '/tmp', bytes: 5, approximate: true };

test('the request names the full disk and what may be deleted', () => {
  // Also carries a path and a total size, which the payload leaves out for the listed volumes.
  const volumes = [{ ...worst, role: 'home', level: 'critical' as const }];
  const lines = buildCleanupRequest({ level: 'critical', worst, volumes }, [candidate], 'en').split('\n');
  expect(lines[0]).toBe('Disk space is low, please help me clean up: "Data" has only 1.1 GB left.');
  expect(lines[1]).toContain('owner=external items are my files or third-party caches');
  expect([lines[2], lines[3], lines[4], lines.at(-1)]).toEqual([
    '```json',
    '{',
    '  "type": "disk-cleanup-request",',
    '```',
  ]);
  // The candidate has no `hint`, and `JSON.stringify` omits undefined fields, so it comes back
  // equal.
  expect(JSON.parse(lines.slice(3, -1).join('\n'))).toEqual({
    type: 'disk-cleanup-request',
    level: 'critical',
    volume: worst,
    volumes: [{ label: 'Data', role: 'home', freeBytes: 1_050_000_000, level: 'critical' }],
    candidates: [candidate],
  });
});

// An undefined language takes the default, Chinese.
test.each([
  ['en', 'Disk space is low, please help me clean up: disk space is low.'],
  [undefined, '磁盘空间不足，请帮我清理：磁盘空间不足。'],
] as const)('without a worst disk the request in "%s" names none', (language, line) => {
  const request = buildCleanupRequest({ level: 'notice', volumes: [] }, [], language);
  expect(request.split('\n')[0]).toBe(line);
  expect(request).toContain('"volume": null');
});

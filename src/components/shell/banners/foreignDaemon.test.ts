import { expect, test } from 'vitest';
import { describeForeignDaemon, readForeignDaemon } from './foreignDaemon';

const STATUS = { runningVersion: '0.9', expectedExe: '/own' };

test.each([
  [
    { ...STATUS, runningCommit: '0123456789abcdef', reasons: ['commit', 'old socket'] },
    { facts: ['Version: 0.9 (012345678)'], reasons: ['Different build', 'old socket'] },
  ],
  [
    { ...STATUS, pid: 7, runningExe: '/other', reasons: ['exe'] },
    {
      facts: ['Process: 7', 'Path: /other', 'Version: 0.9', 'Expected path: /own'],
      reasons: ['Different program file'],
    },
  ],
])('%j', (answer, words) => {
  const status = readForeignDaemon(answer);
  expect(status && describeForeignDaemon(status)).toMatchObject(words);
});

// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { markSessionGone } from '@/sync/session/goneSessions';
import { keepOpenThreadAcrossReloads } from './openThreadAcrossReloads';

test('a tab remembers its open thread, unless that has been deleted', () => {
  keepOpenThreadAcrossReloads();
  useWobbaStore.setState({ machineId: 'desk', openThread: { wobbaId: 'default', threadId: 'beans' } });
  markSessionGone('roses');
  expect(Object.values(sessionStorage)).toEqual([expect.stringContaining('beans')]);
  markSessionGone('beans');
  expect(Object.values(sessionStorage)).toEqual([]);
});

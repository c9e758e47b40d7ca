import { beforeEach, expect, test, vi } from 'vitest';
import { UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import type { DaemonCapability } from '../socket/daemonCapabilities';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import {
  sessionAttachmentStreamOpen,
  sessionBash,
  sessionFileStat,
  sessionFileStreamOpen,
  sessionReadAttachment,
  sessionReadFile,
} from './sessionFiles';

const askMachine = vi.spyOn(apiSocket, 'machineRPC');
const askSession = vi.spyOn(apiSocket, 'sessionRPC');
const machineOffers = (...capabilities: DaemonCapability[]) =>
  storage.getState().applyDaemonInfo('m', { version: '1', capabilities });

beforeEach(() => {
  askMachine.mockReset().mockResolvedValue({ success: true, content: 'by the machine' });
  askSession.mockReset().mockResolvedValue({ success: true, content: 'by the session' });
  storage.getState().applySessions([sessionRow({ connected: true })]);
  machineOffers('session-file-read-cold-v1');
});

test('a sleeping session is not woken for its files where its machine can read them', async () => {
  expect(await sessionReadFile('a', 'x')).toMatchObject({ content: 'by the session' });
  askSession.mockRejectedValueOnce(new Error('Unknown method'));
  expect(await sessionReadFile('a', 'x', { maxBytes: 0 })).toMatchObject({ content: 'by the machine' });
  expect(askMachine.mock.lastCall?.slice(1, 3)).toEqual(['session-read-file', { sessionId: 'a', path: 'x' }]);

  storage.getState().applySessions([sessionRow({ connected: false })]);
  await sessionReadAttachment('a', 'm1', 'o', undefined, 0);
  expect(askMachine.mock.lastCall?.slice(1, 3)).toEqual([
    'session-read-attachment',
    { sessionId: 'a', messageId: 'm1', objectId: 'o', variant: 'full', maxBytes: 0 },
  ]);
  machineOffers();
  expect(await sessionReadFile('a', 'x')).toMatchObject({ content: 'by the session' });
  expect(askSession).toHaveBeenCalledTimes(3);
});

test('a file is streamed only by a machine that can limit its size', async () => {
  expect(await sessionFileStreamOpen('a', 'x')).toEqual({
    success: false,
    error: 'Upgrade the source daemon for bounded mobile file streaming',
  });
  expect(await sessionFileStreamOpen('unknown', 'x')).toEqual({
    success: false,
    error: 'Unknown machine for session',
  });
  expect(await sessionFileStat('unknown', 'x')).toMatchObject({ error: 'Unknown machine for session' });
  expect(askMachine).not.toHaveBeenCalled();

  machineOffers('session-file-stream-bounded-v1');
  askMachine.mockResolvedValue({ success: true, url: 'https://relay.example/1' });
  expect(await sessionFileStreamOpen('a', 'x')).toMatchObject({ url: 'https://relay.example/1' });
  expect(askMachine.mock.lastCall?.[2]).toEqual({ sessionId: 'a', path: 'x', maxBytes: 52_428_800 });
});

test('an attachment is streamed by the session unless its machine can do it alone', async () => {
  const params = { messageId: 'm1', objectId: 'o', variant: 'full' };
  await sessionAttachmentStreamOpen('a', 'm1', 'o', 'full');
  expect(askSession.mock.lastCall).toEqual(['a', 'session-attachment-stream-open', params]);
  machineOffers('session-attachment-stream-cold-v1');
  await sessionAttachmentStreamOpen('a', 'm1', 'o', 'full');
  expect(askMachine.mock.lastCall?.[2]).toEqual({ sessionId: 'a', ...params });
});

test('a command that got no answer looks like one that failed', async () => {
  askSession.mockRejectedValue(new UnansweredChange(new Error('offline')));
  expect(await sessionBash('a', { command: 'git status' })).toEqual({
    success: false,
    stdout: '',
    stderr: 'offline',
    exitCode: -1,
    error: 'offline',
  });
});

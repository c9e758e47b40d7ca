// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { clearFileCacheScope } from '@/sync/cache/fileCacheStore';
import { type AttachmentReadResult, notifyAttachmentTransportRecovered } from '@/sync/files/attachmentReads';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { FILE_STREAM_CAPABILITY } from '@/sync/socket/daemonCapabilities';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { downloadSessionFileBytes } from './sessionFileDownload';
import { type ImageLoad, useResolvedAttachment, useResolvedImagePath } from './useResolvedImages';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const reads = vi.hoisted((): ((result: AttachmentReadResult) => void)[] => []);
vi.mock('@/sync/files/attachmentReads', async (original) => ({
  ...(await original<object>()),
  readAttachmentCoalesced: () => new Promise((resolve) => reads.push(resolve)),
}));
vi.mock('./sessionFileDownload');

const answer = (index: number, result: AttachmentReadResult) => act(async () => reads[index]?.(result));
const picture = (content: string) => ({ success: true, content });

function cell() {
  const frames: ImageLoad[] = [];
  function Cell({ objectId, enabled }: { objectId: string; enabled: boolean }) {
    frames.push(useResolvedAttachment(objectId, 'message', 'session', 'thumb', { enabled }));
    return null;
  }
  const root = createRoot(document.createElement('div'));
  onTestFinished(() => act(() => root.unmount()));
  const show = (objectId: string, enabled = true) =>
    act(async () => root.render(<Cell objectId={objectId} enabled={enabled} />));
  return { frames, show };
}

beforeEach(() => {
  reads.length = 0;
  clearFileCacheScope();
});

it('loads only once it is allowed to, and then appears in the first frame of the next cell', async () => {
  const [first, second] = [cell(), cell()];
  await first.show('a', false);
  expect([reads.length, first.frames.at(-1)?.loading]).toEqual([0, false]);
  await first.show('a');
  await answer(0, picture('AAAA'));
  await second.show('a');
  expect(second.frames[0]).toMatchObject({ uri: 'data:image/png;base64,AAAA', loading: false });
  expect(reads).toHaveLength(1);
});

it('never shows the late result for a previous image', async () => {
  const { frames, show } = cell();
  await show('a');
  await show('b');
  await answer(1, picture('BBBB'));
  await answer(0, picture('AAAA'));
  expect(frames.at(-1)?.uri).toBe('data:image/png;base64,BBBB');
});

it('tries again when the connection or the machine is back, and refuses an unencrypted address', async () => {
  const { frames, show } = cell();
  await show('a');
  await answer(0, { success: false, code: 'timeout', error: 'too slow' });
  expect(frames.at(-1)).toMatchObject({ retriable: true, error: 'too slow' });
  await act(async () => notifyAttachmentTransportRecovered());
  expect(frames.at(-1)).toMatchObject({ loading: true, error: null });
  await answer(1, { ...picture('AAAA'), uri: 'http://relay.test/a' });
  expect(frames.at(-1)).toMatchObject({ uri: null, retriable: false, error: 'The image could not be read.' });
  await act(async () => announceMachineReturns(new Set(['m']), ['session']));
  expect(frames.at(-1)).toMatchObject({ loading: true, error: null });
});

it('loads a file again that was requested before its machine was known to send files', async () => {
  vi.mocked(downloadSessionFileBytes)
    .mockRejectedValueOnce(new Error('unavailable'))
    .mockResolvedValue('AAAA');
  const { applySessions, applyDaemonInfo } = storage.getState();
  applySessions([sessionRow()]);
  function Cell() {
    const { uri, error } = useResolvedImagePath('/a.png', 'a');
    return uri ?? error;
  }
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<Cell />));
  expect(page.textContent).toBe('unavailable');
  await act(async () => applyDaemonInfo('m', { version: '1', capabilities: [FILE_STREAM_CAPABILITY] }));
  expect(page.textContent).toBe('data:image/png;base64,AAAA');
});

it('neither shows nor caches what arrives after a sign-out', async () => {
  const [first, second] = [cell(), cell()];
  await first.show('a');
  act(() => clearFileCacheScope());
  await answer(0, picture('AAAA'));
  expect(first.frames.at(-1)).toMatchObject({ uri: null, loading: false, error: null });
  await second.show('a', false);
  expect(second.frames.at(-1)?.uri).toBeNull();
});

import { beforeEach, expect, test } from 'vitest';
import {
  attachmentFromPath,
  type ComposerAttachment,
  MAX_ATTACHMENT_BYTES,
} from '@/sync/attachments/composerAttachments';
import type { uploadAttachment } from '@/sync/files/uploadAttachment';
import { storage } from '@/sync/store/storage';
import { requestsByHand, settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { createComposerFiles, type FileTarget } from './composerFiles';
import { createComposerHolder } from './composerHolder';

const image = { uri: 'data:', media_type: 'image/png', data: 'AAAA', name: 'cat.heic' };
const file: ComposerAttachment = {
  ...attachmentFromPath({ id: 'f', path: '/home/a/notes.txt', size: 4 }),
  path: undefined,
};

function setUp(change: Partial<FileTarget> = {}) {
  const target: FileTarget = { machineId: 'm', isThisDevice: false, takesUploads: true, ...change };
  const uploads = requestsByHand<
    Parameters<typeof uploadAttachment>,
    Awaited<ReturnType<typeof uploadAttachment>>
  >();
  const holder = createComposerHolder('a');
  const returns = requestsByHand<[machineId: string], void>();
  const files = createComposerFiles(holder, {
    targetOf: () => target,
    upload: uploads.ask,
    untilReached: returns.ask,
  });
  const transfers = () => holder.content().attachments.map(({ transfer }) => transfer);
  return { ...holder, ...files, uploads, returns, target, transfers };
}

beforeEach(() => storage.setState(storage.getInitialState(), true));

test('a file is uploaded as soon as it is added, and again on a retry', async () => {
  const { addAttachment, retryAttachment, uploads, transfers, content } = setUp();
  addAttachment({ ...file, data: 'AAAA' });
  uploads.waiting[0]?.args[2]?.onProgress?.(0.5);
  expect(transfers()).toEqual([{ state: 'uploading', progress: 0.5 }]);
  retryAttachment('f');
  uploads.next().fail();
  await settled();
  expect(transfers()).toEqual([{ state: 'failed', error: 'unreachable' }]);
  retryAttachment('f');
  uploads.next().answer({ objectId: 'o', path: '/machine/notes.txt', size: 3 });
  await settled();
  expect(transfers()).toEqual([{ state: 'done', progress: 1, remotePath: '/machine/notes.txt' }]);
  expect(content().attachments[0]?.data).toBeUndefined();
});

test('a file for a machine that is away waits, and is uploaded once the machine is back', async () => {
  const { addAttachment, removeAttachment, uploads, returns, transfers } = setUp();
  const failures = { f: 'Loading chunk 12 failed.', removed: 'Target machine is offline: m' };
  for (const [id, failure] of Object.entries(failures)) {
    addAttachment({ ...file, id, data: 'AAAA' });
    uploads.next().fail(new Error(failure));
  }
  await settled();
  expect(transfers()).toEqual([{ state: 'waiting' }, { state: 'waiting' }]);
  removeAttachment('removed');
  returns.next().answer();
  returns.next().answer();
  await settled();
  expect(uploads.waiting).toHaveLength(1);
  expect(transfers()).toEqual([{ state: 'uploading', progress: 0 }]);
});

test.each<[string, Partial<FileTarget>, Partial<ComposerAttachment>, object]>([
  ['lies where the agent reads it', { isThisDevice: true }, { path: '/a' }, { state: 'ready' }],
  [
    'has no machine to go to',
    { machineId: undefined },
    {},
    { state: 'failed', error: 'session-attachment:no-machine' },
  ],
  ['finds no takers', { takesUploads: false }, {}, { state: 'failed', error: 'session-attachment:upgrade' }],
  [
    'is too large',
    {},
    { size: MAX_ATTACHMENT_BYTES + 1 },
    { state: 'failed', error: 'session-attachment:limit:10' },
  ],
])('a file that %s is not uploaded', (_name, target, change, transfer) => {
  const { addAttachment, uploads, transfers } = setUp(target);
  addAttachment({ ...file, ...change });
  expect(uploads.waiting).toEqual([]);
  expect(transfers()).toEqual([transfer]);
});

test('a file that failed before its machine was known to be this device is ready on a retry', () => {
  const { addAttachment, retryAttachment, target, transfers } = setUp({ machineId: undefined });
  addAttachment({ ...file, path: '/a' });
  Object.assign(target, { machineId: 'm', isThisDevice: true });
  retryAttachment('f');
  expect(transfers()).toEqual([{ state: 'ready' }]);
});

test('an image and its file are added and removed together, and an upload that ends later restores neither', async () => {
  const { addImage, removeImage, removeAttachment, uploads, content } = setUp();
  addImage(image);
  addImage(image);
  const [first, second] = content().attachments;
  expect(content().images.map(({ id }) => id)).toEqual([first?.id, second?.id]);
  expect(first).toMatchObject({ name: 'cat.png', kind: 'image', size: 3 });
  removeImage(0);
  removeAttachment(second?.id ?? '');
  uploads.next().answer({ objectId: 'o', path: '/cat.png', size: 3 });
  await settled();
  expect(content()).toMatchObject({ images: [], attachments: [] });
});

test('an image is only sent within its message if the machine accepts no files', () => {
  const { addImage, content } = setUp({ takesUploads: false });
  addImage(image);
  expect(content()).toMatchObject({ images: [image], attachments: [] });
});

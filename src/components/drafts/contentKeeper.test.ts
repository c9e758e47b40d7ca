import { beforeEach, expect, test, vi } from 'vitest';
import { asyncKeyValueStore } from '@/platform/asyncKeyValueStore';
import { THIS_WINDOW } from '@/platform/openWindows';
import { attachmentFromFile } from '@/sync/attachments/composerAttachments';
import { forgetKeptComposers } from '@/sync/cache/keptComposers';
import { storage } from '@/sync/store/storage';
import { createComposerFiles } from './composerFiles';
import { createComposerHolder } from './composerHolder';
import { createContentKeeper } from './contentKeeper';

const image = { id: 'i', uri: 'file:///tmp/cat.png', media_type: 'image/png', data: 'AAAA' };
const file = attachmentFromFile({ id: 'f', name: 'notes.txt', size: 3, data: 'BBBB' });
const keys = () => asyncKeyValueStore.getAllKeys();

function openComposer() {
  const holder = createComposerHolder('a');
  const upload = vi.fn(() => new Promise<never>(() => {}));
  const target = { machineId: 'm', isThisDevice: false, takesUploads: true };
  const files = createComposerFiles(holder, { targetOf: () => target, upload, untilReached: () => null });
  return { ...holder, ...files, ...createContentKeeper(holder, files), upload };
}

/** As if the window had closed. */
async function closeWindow(id: string) {
  const key = `composer:a/${THIS_WINDOW}`;
  await asyncKeyValueStore.setItem(`composer:a/${id}`, (await asyncKeyValueStore.getItem(key)) ?? '');
  await asyncKeyValueStore.removeItem(key);
}

beforeEach(async () => {
  storage.setState(storage.getInitialState(), true);
  await forgetKeptComposers();
});

test('files, pictures and a goal come back after a reload, and an upload begins again', async () => {
  const before = openComposer();
  before.setGoalMode(true);
  before.addImage(image);
  before.addAttachment(file);
  expect(before.isContentKept()).toBe(false);
  await vi.waitFor(() => expect(before.isContentKept()).toBe(true));
  await closeWindow('closed');

  const after = openComposer();
  after.type('Here they are');
  await after.restoreContent();
  // The address of a file may be void by now.
  const shown = { ...image, uri: 'data:image/png;base64,AAAA' };
  expect(after.content()).toMatchObject({
    text: 'Here they are',
    goalMode: true,
    images: [shown],
    attachments: [{ id: 'i' }, { id: 'f', data: 'BBBB', transfer: { state: 'uploading' } }],
  });
  expect(after.upload).toHaveBeenCalledTimes(2);
  expect(await keys()).toEqual([`composer:a/${THIS_WINDOW}`]);

  after.takeAway(after.content());
  await vi.waitFor(async () => expect(await keys()).toEqual([]));
});

test('what the device has no room for counts as lost by a reload', async () => {
  const setItem = vi.spyOn(asyncKeyValueStore, 'setItem').mockRejectedValue(new Error('quota exceeded'));
  const composer = openComposer();
  composer.addAttachment(file);
  await vi.waitFor(() => expect(setItem).toHaveBeenCalled());
  expect(composer.isContentKept()).toBe(false);
  composer.removeAttachment('f');
  await vi.waitFor(() => expect(composer.isContentKept()).toBe(true));
  setItem.mockRestore();
});

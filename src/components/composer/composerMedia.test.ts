// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal';
import { encodeImage } from '@/platform/imageEncoder';
import { mediaPicker, type PickedFile } from '@/platform/mediaPicker';
import { type ComposerAttachment, MAX_ATTACHMENT_BYTES } from '@/sync/attachments/composerAttachments';
import type { ComposerImage } from '@/sync/attachments/composerImage';
import { requestsByHand } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { fileAttachments, imageAssetsToAttachments } from './attachmentPickers';
import { resolveComposerVision } from './composerVision';
import { isDuplicateDropPaths } from './dropDedup';
import { useComposerMedia } from './useComposerMedia';

vi.mock('@/platform/imageEncoder', () => ({ encodeImage: vi.fn() }));
vi.mock('@/modal', () => ({ Modal: { alert: vi.fn() } }));

const encode = vi.mocked(encodeImage);
const alerted = vi.mocked(Modal.alert);
beforeEach(() => {
  vi.clearAllMocks();
  encode.mockResolvedValue({ uri: 'file:///small.jpg', data: 'AAAA', mime: 'image/jpeg' });
});

const picked = (name: string, size = 3, data = 'AAAA'): PickedFile => ({
  source: `file:///${name}`,
  name,
  size,
  readBase64: vi.fn(async () => data),
});

test('a file up to the limit is attached, and one above it is not even read', async () => {
  const whole = Buffer.alloc(MAX_ATTACHMENT_BYTES).toString('base64');
  const video = picked('video.mp4', 2 ** 31);
  const unread = { ...picked('gone.txt'), readBase64: () => Promise.reject(new Error('gone')) };
  const files = [picked('largest.bin', 0, whole), video, picked('lying.bin', 0, `${whole}AAAA`), unread];
  const { attachments, rejected } = await fileAttachments(files);
  expect(attachments).toMatchObject([{ name: 'largest.bin', size: MAX_ATTACHMENT_BYTES }]);
  expect(rejected).toEqual([
    { name: 'video.mp4', reason: 'larger than 10 MB' },
    { name: 'lying.bin', reason: 'larger than 10 MB' },
    { name: 'gone.txt', reason: 'could not be read' },
  ]);
  expect(video.readBase64).not.toHaveBeenCalled();
});

test('photos become JPEG files, and get a name where they have none', async () => {
  const { attachments } = await imageAssetsToAttachments([picked('IMG_1.HEIC'), picked('')]);
  const names = attachments.map(({ name }) => name.replace(/\d{5,}/, 'TIME'));
  expect(names).toEqual(['IMG_1.jpg', 'photo-TIME-1.jpg']);
});

const makeImages = (count: number) => Array<ComposerImage>(count).fill({ uri: '', media_type: '', data: '' });

test('picks that run at once never add more than twenty images, and say so', async () => {
  const added: ComposerImage[] = [];
  const pick = vi.spyOn(mediaPicker, 'pickImages').mockResolvedValue([picked('a.png'), picked('b.png')]);
  const media = drawHook(() =>
    useComposerMedia({
      pendingImages: makeImages(17),
      supportsVision: true,
      onAddImage: (image) => added.push(image),
    }),
  ).now();
  await act(() => Promise.all([media.pickImages(), media.pickImages()]));
  expect(pick.mock.calls).toEqual([[3], [3]]);
  expect(added).toHaveLength(3);
  expect(alerted.mock.calls).toEqual([['Some images were not added', 'Max 20 images']]);
});

test('an image that cannot be read is reported by its name, and the others are added', async () => {
  encode.mockRejectedValueOnce(new Error('decoding failed'));
  const [images, files]: [ComposerImage[], ComposerAttachment[]] = [[], []];
  const media = drawHook(() =>
    useComposerMedia({
      supportsVision: true,
      onAddImage: (image) => images.push(image),
      onAddAttachment: (file) => files.push(file),
    }),
  ).now();
  const image = (name: string) => new File(['x'], name, { type: 'image/png' });
  await act(() => media.addFiles([image('broken.png'), image('whole.png'), new File(['x'], 'notes.txt')]));
  expect([images.map(({ name }) => name), files.map(({ name }) => name)]).toEqual([
    ['whole.png'],
    ['notes.txt'],
  ]);
  expect(alerted.mock.calls).toEqual([['Some images were not added', 'broken.png：could not be read']]);
});

test('a photo that was taken before the system ended the app returns to its conversation', async () => {
  const photos = new Map([['a', [picked('lost.jpg')]]]);
  vi.spyOn(mediaPicker, 'lostPhotos', 'get').mockReturnValue({
    willBelongTo: () => {},
    of: async (owner) => photos.get(owner) ?? [],
  });
  const added: string[] = [];
  const onAddImage = ({ name = '' }: ComposerImage) => added.push(name);
  await act(async () => {
    for (const sessionId of ['b', 'a']) {
      drawHook(() => useComposerMedia({ supportsVision: true, onAddImage }, sessionId));
    }
  });
  expect(added).toEqual(['lost.jpg']);
});

test('the message cannot be sent until pasted files have been read', async () => {
  const use = () => useComposerMedia({ supportsVision: true, onAddImage: () => {} }, 'a');
  const { now, unmount } = drawHook(use);
  let pasted: Promise<void> | undefined;
  act(() => {
    pasted = now().addFiles([new File(['x'], 'a.png', { type: 'image/png' })]);
  });
  expect(now().isReading).toBe(true);
  // Another layout mounts the composer anew.
  unmount();
  const again = drawHook(use);
  expect(again.now().isReading).toBe(true);
  await act(() => pasted);
  expect(again.now().isReading).toBe(false);
});

test('the message cannot be sent while a picked file is read, but can while a picker is open', async () => {
  const [choices, contents] = [requestsByHand<[], PickedFile[]>(), requestsByHand<[], string>()];
  vi.spyOn(mediaPicker, 'pickFiles').mockImplementation(choices.ask);
  const { now } = drawHook(() => useComposerMedia({ onAddAttachment: () => {} }));
  await act(async () => void now().pickFiles());
  expect(now().isReading).toBe(false);
  await act(async () => choices.next().answer([{ ...picked('a.txt'), readBase64: contents.ask }]));
  expect(now().isReading).toBe(true);
  await act(async () => contents.next().answer('AAAA'));
  expect(now().isReading).toBe(false);
});

test('a model accepts images unless it says otherwise', () => {
  const model = (id: string, supportsVision?: boolean) => ({ ...MODEL, id, supportsVision });
  const models = [model('blind', false), model('seeing', true), model('silent')];
  const visionOf = (sessionModelId: string) =>
    resolveComposerVision({ sessionModelId, defaultModelId: 'blind', models });
  expect(['default', 'seeing', 'silent', 'unlisted'].map(visionOf)).toEqual([
    'text-only',
    'vision',
    'unknown',
    'unknown',
  ]);
});

const ENDPOINT = { base_url: '', model: '' };
const MODEL = {
  name: '',
  isProxy: false,
  isSubscription: false,
  isDefault: false,
  isCompressModel: false,
  thinking: false,
  chat: ENDPOINT,
  compress: ENDPOINT,
};

test('the same drop counts once within its window', () => {
  const state = { signature: '', at: -1 };
  const drops: [string[], number][] = [
    [['a', 'b'], 0],
    [['a', 'b'], 349],
    [[], 349],
    [['a', 'b'], 350],
    [['b', 'a'], 351],
  ];
  expect(drops.map(([paths, now]) => isDuplicateDropPaths(state, paths, now))).toEqual([
    false,
    true,
    false,
    false,
    false,
  ]);
});

/*
 * Covers how an attachment is built, how its transfer state decides its path and whether it can be
 * sent, and how stored entries are read back. The table runs one attachment through the states and
 * checks the helpers against each other, including the path lines made for the text.
 */
import { expect, test } from 'vitest';
import {
  type AttachmentTransfer,
  attachmentFromFile,
  attachmentFromPath,
  attachmentsInFlight,
  attachmentsSendable,
  effectiveAttachmentPath,
  normalizeAttachments,
} from './composerAttachments';
import { buildAttachmentPathLines } from './pathLines';

const withTransfer = (transfer: AttachmentTransfer) => ({
  ...attachmentFromPath({ id: 'a', path: '/local/plan.pdf' }),
  transfer,
});

test('a picked file is an image by its name or by its given type', () => {
  expect(attachmentFromFile({ id: 'a', name: 'tree.png' })).toMatchObject({
    mime: 'image/png',
    kind: 'image',
  });
  expect(attachmentFromFile({ id: 'a', name: 'IMG_1', mime: 'image/heic' })).toMatchObject({ kind: 'image' });
  // An empty type counts as none, so it is derived from the name.
  expect(attachmentFromFile({ id: 'a', name: 'plan.pdf', mime: '' })).toMatchObject({
    mime: 'application/pdf',
    kind: 'file',
    size: 0,
  });
});

test.each<[AttachmentTransfer, { path: string | undefined; inFlight: boolean; sendable: boolean }]>([
  [{ state: 'ready' }, { path: '/local/plan.pdf', inFlight: false, sendable: true }],
  [
    { state: 'uploading', progress: 0.5 },
    { path: '/local/plan.pdf', inFlight: true, sendable: false },
  ],
  [
    { state: 'done', remotePath: '/up/plan.pdf' },
    { path: '/up/plan.pdf', inFlight: false, sendable: true },
  ],
  [
    { state: 'failed', error: 'offline' },
    { path: undefined, inFlight: false, sendable: false },
  ],
])('an attachment whose transfer is %o', (transfer, { path, inFlight, sendable }) => {
  // The ready attachment comes first, so a single upload must be found beside it and a single
  // unsendable one must block both.
  const attachments = [withTransfer({ state: 'ready' }), withTransfer(transfer)];
  expect(effectiveAttachmentPath(withTransfer(transfer))).toBe(path);
  expect(attachmentsInFlight(attachments)).toBe(inFlight);
  expect(attachmentsSendable(attachments)).toBe(sendable);
  // A failed upload has no path, so only the first line is left.
  expect(buildAttachmentPathLines(attachments)).toBe(['/local/plan.pdf', ...(path ? [path] : [])].join('\n'));
});

test('stored attachments are read leniently', () => {
  const done = { state: 'done', remotePath: '/up/a.pdf' };
  // Type and kind deliberately disagree with the name: valid stored values are kept, not derived
  // again.
  const whole = {
    id: 'a',
    name: 'a.pdf',
    mime: 'text/x',
    size: 3,
    kind: 'image',
    path: '/a.pdf',
    transfer: done,
  };
  // Each unusable field falls back by itself, so the size '3' becomes 0 and the entry survives.
  const torn = { id: 'b', name: 'b.pdf', mime: 1, size: '3', kind: 'video', path: null, transfer: 'done' };
  expect(normalizeAttachments([whole, torn, { id: 'c' }, { id: '', name: 'd.pdf' }, null])).toEqual([
    whole,
    { id: 'b', name: 'b.pdf', mime: 'application/pdf', size: 0, kind: 'file', transfer: { state: 'ready' } },
  ]);
  expect(normalizeAttachments({ 0: whole })).toEqual([]);
});

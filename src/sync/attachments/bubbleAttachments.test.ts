/*
 * Checks the chips built from each of the three forms a message can have: composer attachments,
 * stored rows and plain text. Strict equality is used for the chips because `chip` leaves out keys
 * for unknown values, and a key that is present but undefined would fail here.
 */
import { expect, test } from 'vitest';
import {
  bubbleAttachmentsFromComposer,
  bubbleAttachmentsFromPersisted,
  legacyBubbleAttachmentsFromText,
} from './bubbleAttachments';
import { attachmentFromFile, attachmentFromPath } from './composerAttachments';

test('files get a chip, images inside the message and failed uploads get none', () => {
  const attachments = [
    attachmentFromPath({ id: 'plan', path: '/home/ann/plan.pdf', size: 9 }),
    attachmentFromFile({ id: 'by-id', name: 'tree.png' }),
    attachmentFromFile({ id: 'by-uri', name: 'lake.png', thumbUri: 'file:lake' }),
    attachmentFromFile({ id: 'alone', name: 'hill.png' }),
    {
      ...attachmentFromFile({ id: 'lost', name: 'lost.pdf' }),
      transfer: { state: 'failed', error: '' } as const,
    },
  ];
  // The empty image matches nothing. `hill.png` has no `thumbUri`, and without the guard on that
  // value two undefined URIs would count as equal and hide its chip.
  expect(
    bubbleAttachmentsFromComposer(attachments, [{ id: 'by-id' }, { uri: 'file:lake' }, {}]),
  ).toStrictEqual([
    { name: 'plan.pdf', kind: 'file', path: '/home/ann/plan.pdf', mime: 'application/pdf', size: 9 },
    { name: 'hill.png', kind: 'image', mime: 'image/png' },
  ]);
});

test('a stored attachment gets a chip when it is a file on the machine', () => {
  // Only the first two entries give chips. The second has an unusable name, so the name comes from
  // its path, and its size of 0 is left out.
  expect(
    bubbleAttachmentsFromPersisted([
      { kind: 'file', source: '/up/plan.pdf', name: 'Plan', mime_type: 'application/pdf', byte_size: 9 },
      { kind: 'image', source: '/up/tree.png', name: 7, byte_size: 0 },
      { kind: 'image', source: '/up/kept.png', object_id: 'o1' },
      { kind: 'file', source: 'HTTPS://a.test/plan.pdf' },
      { kind: 'image', source: 'data:image/png;base64,AA' },
      { kind: 'file', name: 'nowhere.pdf' },
      null,
    ]),
  ).toStrictEqual([
    { name: 'Plan', kind: 'file', path: '/up/plan.pdf', mime: 'application/pdf', size: 9 },
    { name: 'tree.png', kind: 'image', path: '/up/tree.png' },
  ]);
  expect(bubbleAttachmentsFromPersisted({ source: '/up/plan.pdf' })).toEqual([]);
});

test('the paths at the head of a text become chips without the tag of their upload', () => {
  // Only the lower-case tag is taken off the shown name; both paths stay whole.
  const text = '/up/0a1b2c3d-tree.png\n/up/0A1B2C3D-plan.pdf\n\nhello';
  expect(legacyBubbleAttachmentsFromText(text)).toStrictEqual({
    attachments: [
      { name: 'tree.png', kind: 'image', path: '/up/0a1b2c3d-tree.png' },
      { name: '0A1B2C3D-plan.pdf', kind: 'file', path: '/up/0A1B2C3D-plan.pdf' },
    ],
    displayText: 'hello',
  });
  expect(legacyBubbleAttachmentsFromText('hello')).toBeNull();
});

import { expect, test } from 'vitest';
import { attachmentFromFile, attachmentFromPath } from '../attachments/composerAttachments';
import {
  composeOutboxMessage,
  isEmptyOutboxSubmission,
  normalizePendingQueueMessage,
  withImagesOnce,
} from './outboxMessage';

const skill = { id: 's', name: 'review', description: 'Reads code' };

test('blank text alone is nothing to send', () => {
  expect(isEmptyOutboxSubmission(' \n', [], [])).toBe(true);
  expect(isEmptyOutboxSubmission('', [], [skill])).toBe(false);
  expect(isEmptyOutboxSubmission('', [], [], [attachmentFromPath({ id: 'f', path: '/a/b' })])).toBe(false);
});

test('a message read back from a queue has all its lists', () => {
  const sent = composeOutboxMessage({
    id: 'm',
    text: 'hi',
    images: [],
    skills: [],
    goalMode: false,
    goalBudget: null,
  });
  const { images, skills, attachments, ...fields } = sent;
  expect(
    normalizePendingQueueMessage({ ...fields, images: null, skills: 'none', attachments: [{ id: 1 }] }),
  ).toEqual(sent);
});

test.each([
  // The file travels beside the message, so that nothing else holds its preview.
  ['a large image go to the queue once', 100_000, 2],
  ['a small image go there with all that shows it', 4, 4],
])('the bytes of %s, and come back complete', (_name, length, copies) => {
  const data = 'A'.repeat(length);
  const uri = `data:image/png;base64,${data}`;
  const photo = { id: 'p', uri, media_type: 'image/png', data };
  const paired = attachmentFromFile({ id: 'p', name: 'p.png', thumbUri: uri });
  const file = attachmentFromFile({ id: 'f', name: 'f.png', thumbUri: uri });
  const message = composeOutboxMessage({
    id: 'm',
    text: '',
    images: [photo],
    skills: [],
    attachments: [paired, file],
    goalMode: false,
    goalBudget: null,
  });
  const sent = JSON.stringify(withImagesOnce(message));
  expect(sent.split(data)).toHaveLength(copies + 1);
  expect(normalizePendingQueueMessage(JSON.parse(sent))).toEqual(message);
});

test("an image of another device's message is shown from its bytes, as is the file that it is paired with", () => {
  const image = { media_type: 'image/png', data: 'AAAA', name: 'cat.png', id: 'p' };
  const message = { id: 'm', text: '', goalMode: false, goalBudget: null, createdAt: 1 };
  const [there = '', here] = ['file:///phone/cat.png', 'data:image/png;base64,AAAA'];
  const images = [{ ...image, uri: there }, { ...image, uri: here }, 'no image'];
  const attachments = [attachmentFromFile({ id: 'p', name: 'cat.png', thumbUri: there })];
  const read = normalizePendingQueueMessage({ ...message, images, attachments });
  expect(read.images).toEqual([here, here].map((uri) => ({ ...image, uri })));
  expect(read.attachments[0]?.thumbUri).toBe(here);
});

import { expect, test } from 'vitest';
import { attachmentFromPath } from '../attachments/composerAttachments';
import {
  composeOutboxMessage,
  isEmptyOutboxSubmission,
  normalizePendingQueueMessage,
  resolveSteerSendAction,
  sanitizeComposerSkillsForFreshConversation,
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

test('skills stay with their conversation', () => {
  expect(sanitizeComposerSkillsForFreshConversation([skill], 'a', 'a')).toEqual([skill]);
  expect(sanitizeComposerSkillsForFreshConversation([skill], 'a', 'b')).toEqual([]);
  expect(sanitizeComposerSkillsForFreshConversation([skill], undefined, undefined)).toEqual([]);
});

test('steering sends what is written, else what waits', () => {
  expect(resolveSteerSendAction(false, 2)).toBe('composer');
  expect(resolveSteerSendAction(true, 2)).toBe('queue');
  expect(resolveSteerSendAction(true, 0)).toBe('none');
});

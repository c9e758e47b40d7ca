import { expect, test } from 'vitest';
import { mountConfirmationText, sourceMountCandidates } from './sourceCandidates';

const source = (id: string) => ({ source: id, state: 'receiving' });

test('offers the connectors that are not mounted here: unmounted ones first, newest first', () => {
  const candidates = sourceMountCandidates(
    {
      statuses: ['here', 'just-mounted', 'elsewhere', 'old', 'new', 'also-new'].map(source),
      sessions: [
        { source: 'just-mounted', sessionId: 's' },
        { source: 'elsewhere', sessionId: 'other', displayName: 'Work email' },
      ],
      subscriptions: [
        { id: 'old', displayName: 'Old', createdAt: 1 },
        { id: 'new', displayName: 'New', createdAt: 2, templateId: 'chat' },
        { id: 'also-new', displayName: 'Also new', createdAt: 2 },
      ],
      templates: [{ templateId: 'chat', displayName: 'Chat', displayNameLocalized: { 'zh-Hans': '聊天' } }],
    },
    {
      sessionId: 's',
      // The conversation's record is older than the machine's answer.
      mountedSources: ['here'],
      language: 'zh-Hant',
      nameOfSession: () => 'Beans',
    },
  );
  expect(
    candidates.map(({ displayName, platformLabel, boundSessionName }) => [
      displayName,
      platformLabel,
      boundSessionName,
    ]),
  ).toEqual([
    ['Also new', 'also-new', undefined],
    ['New', '聊天', undefined],
    ['Old', 'old', undefined],
    ['Work email', 'elsewhere', 'Beans'],
  ]);
});

test('warns of wide permissions, and of the conversation that loses the connector', () => {
  const free = { source: 'mail', displayName: 'Mail', platformLabel: 'Email', state: 'receiving' };
  expect(mountConfirmationText(free, false).split('\n\n')).toHaveLength(1);
  const paragraphs = mountConfirmationText({ ...free, boundSessionId: 'other' }, true).split('\n\n');
  expect(paragraphs).toHaveLength(3);
  expect(paragraphs[2]).toContain('“Mail”');
});

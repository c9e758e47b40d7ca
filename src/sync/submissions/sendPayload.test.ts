import { expect, test } from 'vitest';
import { attachmentFromPath, type ComposerAttachment } from '../attachments/composerAttachments';
import { type ActivatedSkill, composeOutboxMessage } from './outboxMessage';
import { buildOutboxDispatch, buildOutboxSendPayload, readSentText } from './sendPayload';

const skill = { id: 's1', name: 'review', description: 'Reads <code>', instructions: 'Be "kind"\nand brief' };
const block = [
  '<activated_skill id="s1" name="review">',
  '  <description>',
  '    Reads <code>',
  '  </description>',
  '',
  '  <instructions>',
  'Be "kind"\nand brief',
  '  </instructions>',
  '</activated_skill>',
].join('\n');
const file = attachmentFromPath({ id: 'f', path: '/home/ann/notes.txt' });
const failed: ComposerAttachment = { ...file, transfer: { state: 'failed', error: 'too large' } };

type Row = {
  typed: string;
  skills: ActivatedSkill[];
  files: ComposerAttachment[];
  text: string;
  shown?: string;
};

test.each<Row>([
  { typed: ' hello ', skills: [], files: [], text: ' hello ' },
  { typed: '  ', skills: [], files: [], text: '' },
  { typed: '', skills: [skill], files: [], text: block, shown: '@review' },
  { typed: '  ', skills: [skill], files: [], text: `${block}\n\n  `, shown: '@review' },
  {
    typed: 'go',
    skills: [skill, skill],
    files: [],
    text: `${block}\n\n${block}\n\ngo`,
    shown: '@review @review go',
  },
  { typed: 'see', skills: [], files: [file], text: '/home/ann/notes.txt\n\nsee', shown: 'see' },
  { typed: ' ', skills: [], files: [file], text: '/home/ann/notes.txt', shown: '' },
  { typed: 'see', skills: [], files: [failed], text: 'see' },
  {
    typed: '/srv/a.txt\n\nsee',
    skills: [skill],
    files: [file],
    text: `/home/ann/notes.txt\n\n${block}\n\n/srv/a.txt\n\nsee`,
    shown: '@review /srv/a.txt\n\nsee',
  },
])('"$typed" with $skills.length skills and $files.length files', ({ typed, skills, files, text, shown }) => {
  const payload = buildOutboxSendPayload(typed, skills, false, null, files);
  expect(payload.text).toBe(text);
  expect(payload.displayText).toBe(shown);
  expect(payload.attachments?.map(({ path }) => path)).toEqual(
    files.includes(file) ? ['/home/ann/notes.txt'] : undefined,
  );
  expect(readSentText(payload)).toMatchObject({
    text: typed.trim() ? typed : expect.stringMatching(/^ *$/),
    skills,
    attachments: files.includes(file) ? [{ path: file.path, name: 'notes.txt' }] : [],
  });
});

test.each([
  { text: '/srv/a.txt\n\nsee' },
  { text: 'The agent gets this.', displayText: 'Another text is shown.' },
  { text: `${block}\n\nsee`, displayText: 'see' },
])('what cannot be read back stays one text: %j', (sent) => {
  expect(readSentText(sent)).toEqual({ text: sent.text, skills: [], attachments: [] });
});

test('a skill without instructions is described instead', () => {
  const { text } = buildOutboxSendPayload('', [{ id: 'a', name: 'b', description: 'c' }], false, null);
  expect(text).toContain('<instructions>\nc\n');
});

test.each([
  { typed: ' ship it ', goalMode: true, budget: 500, goal: { objective: 'ship it', tokenBudget: 500 } },
  { typed: 'ship it', goalMode: true, budget: null, goal: { objective: 'ship it' } },
  { typed: ' ', goalMode: true, budget: 500, goal: undefined },
  { typed: 'ship it', goalMode: false, budget: 500, goal: undefined },
])('goal mode $goalMode with "$typed" and the budget $budget', ({ typed, goalMode, budget, goal }) => {
  expect(buildOutboxSendPayload(typed, [], goalMode, budget).initialGoal).toStrictEqual(goal);
});

test('a direct send carries only what the message has, and of its images only the bytes', () => {
  const plain = { id: 'm', text: 'hi', images: [], skills: [], goalMode: false, goalBudget: null };
  expect(buildOutboxDispatch(composeOutboxMessage(plain))).toStrictEqual({ text: 'hi', localId: 'm' });
  const image = { uri: 'blob:1', media_type: 'image/png', data: 'AA==', name: 'a.png' };
  const replyTo = { messageId: 'q', excerpt: 'how?' };
  expect(buildOutboxDispatch(composeOutboxMessage({ ...plain, images: [image], replyTo }))).toStrictEqual({
    text: 'hi',
    images: [{ media_type: 'image/png', data: 'AA==' }],
    localId: 'm',
    replyTo,
  });
});

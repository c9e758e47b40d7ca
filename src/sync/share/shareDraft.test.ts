/*
 * Follows a share from its stored record to the message that is sent, and back again. Links are
 * taken out of the text, the message is written and parsed, and the limits of `validateShare` are
 * tried from both sides. The last test starts one step earlier, with the JSON list from which
 * drafts are read. The builders `file` and `draft` supply the fields that a case doesn't name.
 */
import { expect, test } from 'vitest';
import { MAX_ATTACHMENT_BYTES } from '../attachments/composerAttachments';
import { describeShare, extractLinks } from './shareContent';
import { readShareDrafts, type ShareDraft, validateShare } from './shareDraft';
import { parseShareMessage, SHARE_UNTRUSTED_MARKER, shareMessage } from './shareMessage';

const ID = '0A1B2C3D-0000-4000-8000-00000000000F';
const file = (name: string, size = 1, mime = '') => ({ name, size, mime, uri: `file:///shared/${name}` });
/**
 * With no text, file or quick prompt this draft is refused as empty, so a case that should pass
 * must bring content.
 */
const draft = (fields: Partial<ShareDraft> = {}): ShareDraft => ({ id: ID, text: '', files: [], ...fields });

test('links lose what closes the sentence around them, and leave nothing of themselves in the note', () => {
  const text =
    'See (https://a.test/x). 见（https://a.test/x/y）and HTTP://B.test/ https://a.test/x  \n\n\n\nBye http://';
  expect(extractLinks(text)).toEqual(['https://a.test/x', 'https://a.test/x/y', 'HTTP://B.test/']);
  expect(describeShare(draft({ text })).note).toBe('See (). 见（）and\n\nBye http://');
});

test('a share reads back as it was written', () => {
  const share = draft({
    text: 'https://a.test/x\nWorth a look',
    subject: ' Beans ',
    files: [file('plan.pdf'), file('bed.svg')],
    prompt: ' When do I sow? ',
  });
  // Images come before other files, whatever order they were shared in. The MIME types are empty
  // here, so bed.svg counts as an image by its name.
  expect(parseShareMessage(shareMessage(share))).toEqual({
    prompt: 'When do I sow?',
    links: ['https://a.test/x'],
    title: 'Beans',
    sharedText: 'Worth a look',
    attachments: [
      { name: 'bed.svg', kind: 'image' },
      { name: 'plan.pdf', kind: 'file' },
    ],
  });
});

test.each<[string, Partial<ShareDraft>, string]>([
  ['one link and a note', { text: 'Look: https://a.test' }, '请阅读这个链接，总结要点。'],
  [
    'two images',
    { files: [file('a.png'), file('b', 1, 'image/heic')] },
    '请看看这些图片，告诉我你看到了什么。',
  ],
  ['a link and a file', { text: 'https://a.test', files: [file('a.pdf')] }, '请查看分享内容。'],
])('of %s the app asks what suits it', (_name, fields, prompt) => {
  expect(shareMessage(draft(fields)).split('\n\n')[0]).toBe(prompt);
});

test('the words of a quick ask are its message, and only its files are material', () => {
  expect(shareMessage(draft({ origin: 'quick', text: ' See https://a.test ' }))).toBe('See https://a.test');
  const shot = { origin: 'quick', files: [file('shot.png')] };
  expect(shareMessage(draft({ ...shot, prompt: 'What is this?', text: 'https://a.test' }))).toBe(
    `What is this?\n\n${SHARE_UNTRUSTED_MARKER}\n{"images":["shot.png"]}`,
  );
});

const MIB = 1024 * 1024;

// Ten times 5 MiB is exactly the total allowed; five times 10 MiB and one more byte exceeds it,
// though no single file is too large.
test.each<[string, Partial<ShareDraft>, string | null]>([
  ['ten files of 5 MiB', { files: Array(10).fill(file('a', 5 * MIB)) }, null],
  ['a quick ask that is only a prompt', { origin: 'quick', prompt: 'Why?' }, null],
  ['an id that is none', { id: 'x', text: 'a' }, '无效分享标识'],
  ['nothing but blanks', { text: ' \n' }, '分享内容为空'],
  ['too long a text', { text: 'x'.repeat(100_001) }, '分享文字过长'],
  ['eleven files', { files: Array(11).fill(file('a')) }, '一次最多分享 10 个文件'],
  [
    'a file that is too large',
    { files: [file('a', MAX_ATTACHMENT_BYTES + 1)] },
    '「a」超过 10 MiB，无法发送',
  ],
  ['more than 50 MiB', { files: [...Array(5).fill(file('a', 10 * MIB)), file('b')] }, '50 MiB'],
  ['a name that leads elsewhere', { files: [file('../a')] }, '无效文件名'],
  [
    'a file of another app',
    { files: [{ ...file('a'), uri: 'content://a' }] },
    '附件必须是应用保存的本地副本',
  ],
])('%s', (_name, fields, refusal) => {
  // `toThrow` with a string passes when the message contains it, so '50 MiB' is enough.
  if (refusal === null) expect(() => validateShare(draft(fields))).not.toThrow();
  else expect(() => validateShare(draft(fields))).toThrow(refusal);
});

test("a container's list gives what this owner may see, and a file that can't be read is refused, not left out", () => {
  const records = [draft({ owner: 'a' }), draft({ owner: 'b' }), draft(), { text: 'no id' }];
  expect(readShareDrafts(JSON.stringify(records), 'b').map(({ owner }) => owner)).toEqual(['b', undefined]);
  // Signed out, only the draft without an owner is left.
  expect(readShareDrafts(JSON.stringify(records), null)).toHaveLength(1);

  const [broken] = readShareDrafts(
    JSON.stringify([{ ...draft({ text: 'x' }), files: [{ name: 'a' }] }]),
    null,
  );
  // The missing size was read as -1, which is refused before the name and address are looked at.
  // Were the record dropped, the empty `draft()` would fail with another message.
  expect(() => validateShare(broken ?? draft())).toThrow('「a」');
});

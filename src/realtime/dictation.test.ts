/*
 * Checks how dictated words get into a draft, and how a later rewrite replaces them, without any
 * user interface. A plain `composer` object plays the draft: the writer reads and writes it
 * through callbacks, while a test changes its text directly to act as the author. The rewrite
 * tests join through the writer's `compose`, so both modules must agree on where the words stand.
 */
import { expect, test, vi } from 'vitest';
import { applyDictationRewrite } from './applyDictationRewrite';
import { createDictationDraftWriter } from './dictationDraft';

/**
 * Assigning `composer.text` bypasses `setDraft`, so the mock counts only what the code under test
 * wrote, not the author's edits.
 */
function dictateInto(draft: string, cursor?: number | null) {
  const composer = { text: draft };
  const setDraft = vi.fn((text: string) => {
    composer.text = text;
  });
  const writer = createDictationDraftWriter({ draft, cursor, getDraft: () => composer.text, setDraft });
  return { composer, setDraft, writer };
}

// Odd cursors are brought into range: undefined, NaN and 9 mean the end of "ab", -1 means its
// start, and 2.7 is cut to 2. In "hello world" at 5 only one blank is added, before "big", because
// the rest already starts with one.
test.each([
  ['hello', 5, 'world', 'hello world'],
  ['你好', 2, '世界', '你好世界'],
  ['Hi,', 3, 'there', 'Hi,there'],
  ['hello ', 6, 'world', 'hello world'],
  ['hello world', 5, 'big', 'hello big world'],
  ['ab', undefined, '!', 'ab!'],
  ['ab', Number.NaN, '!', 'ab!'],
  ['ab', 9, '!', 'ab!'],
  ['ab', -1, '!', '!ab'],
  ['abc', 2.7, '!', 'ab!c'],
])('into "%s" at %s, "%s" is written as "%s"', (draft, cursor, transcript, written) => {
  expect(dictateInto(draft, cursor).writer.update(` ${transcript} `)).toBe(written);
});

/** Each step is what was recognised so far, or an edit of the draft. */
const edit = (change: (draft: string) => string) => change;
// In the third case "one two" was shown, 7 characters, when the author replaced everything with
// "y". The next result, "one two three", therefore loses its first 7 characters and only "three"
// is appended. In the last case the words are found by their last occurrence, so "two" follows the
// second "one".
test.each([
  ['typed before it', 'x', ['one', edit((draft) => `So: ${draft}`), 'one two'], 'So: x one two'],
  [
    'typed on both sides',
    'a',
    ['one', edit((draft) => `${draft} z`), 'one two', edit((draft) => `b${draft}`), 'one two three'],
    'ba one two three z',
  ],
  ['took the words away', 'x', ['one two', edit(() => 'y'), 'one two three'], 'y three'],
  ['corrected a word', '', ['won two', edit(() => 'one two'), 'won two three'], 'one two three'],
  ['took them away twice', '', ['one', edit(() => ''), 'one two', edit(() => ''), 'one two three'], 'three'],
  ['typed before the first result', 'a b', [edit(() => 'a b c'), 'one'], 'a b c one'],
  ['repeated the words', '', ['one', edit(() => 'one or one'), 'one two'], 'one or one two'],
])('when the author %s, both hands keep their words', (_name, draft, steps, written) => {
  // Position 1 lies between "a" and " b". The edit before the first result gives that place up, so
  // "one" lands at the end.
  const { composer, writer } = dictateInto(draft, draft === 'a b' ? 1 : null);
  for (const step of steps) {
    if (typeof step === 'string') writer.update(step);
    else composer.text = step(composer.text);
  }
  expect(composer.text).toBe(written);
});

test('a repeated result writes nothing', () => {
  const { setDraft, writer } = dictateInto('a');
  writer.update('one');
  // Trimmed, this equals the first result, and a draft that would not change is not written.
  writer.update('one ');
  expect(setDraft).toHaveBeenCalledOnce();
});

test.each([
  ['the words are few', 'hello', 'Hello.', 'short'],
  ['the server fails', 'hello you', new Error('busy'), 'error'],
  ['nothing comes back', 'hello you', ' ', 'empty'],
  ['only blanks differ', 'hello you', 'hello\nyou', 'unchanged'],
])('what was dictated stays when %s', async (_name, dictated, answer, reason) => {
  const { composer, setDraft, writer } = dictateInto('Oh,');
  writer.update(dictated);
  // Forgets the write made by `update`, so that the check below sees only writes of the rewrite.
  setDraft.mockClear();
  const log = vi.fn();
  const outcome = await applyDictationRewrite(
    { original: dictated, base: '', join: (_base, text) => writer.compose(text) },
    {
      rewrite: async () => {
        if (answer instanceof Error) throw answer;
        return { text: String(answer) };
      },
      getDraft: () => composer.text,
      setDraft,
      log,
    },
  );
  expect(outcome).toEqual({ kind: 'skipped', reason });
  expect(setDraft).not.toHaveBeenCalled();
  expect(log.mock.calls).toEqual(
    reason === 'error' ? [['[voice-asr] rewrite failed, keeping original: busy', 'warn']] : [],
  );
});

test.each([
  [false, 'Oh, hello to you.'],
  [true, 'Oh, um hello you!'],
])('a rewrite is written only into an untouched draft (touched: %s)', async (isTouched, written) => {
  const { composer, setDraft, writer } = dictateInto('Oh, ');
  writer.update('um hello you');
  // Will hold the resolver of the pending rewrite. `rewrite` is called before the first wait ends,
  // so it is set by the time the test answers.
  let answer = (_text: { text: string }) => {};
  const done = applyDictationRewrite(
    { original: writer.dictated(), base: '', join: (_base, text) => writer.compose(text) },
    {
      rewrite: () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
      getDraft: () => composer.text,
      setDraft,
    },
  );
  // The edit falls between request and answer; the draft then no longer equals "Oh, um hello you"
  // and the rewrite is dropped.
  if (isTouched) composer.text += '!';
  answer({ text: ' hello to you. ' });
  await done;
  expect(composer.text).toBe(written);
});

import { afterEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal';
import { linkOpener } from './linkOpener';

const PAGE = `<a href="https://a.example">A</a> <a href='https://b.example/?x=1&amp;y=2'>B</a> https://c.example/long`;
/** The choice among so many addresses could be what the user has typed. */
const PINS = Array.from({ length: 100 }, (_, pin) => `https://pin.example/${pin}`).join(' ');
const WORDS = 'https://words.example/a b c d';

afterEach(() => vi.restoreAllMocks());

test.each([
  ['https://a.example', true],
  ['https://a.example/', true],
  ['https://b.example/?x=1&y=2', true],
  ['https://c.example/long', true],
  ['https://c.example/lo', false],
  ['https://c.example/long?typed', false],
  ['https://a.example/\u202etyped', false],
  ['https://pin.example/42', false],
  ['https://words.example/a b', false],
])('%s opens at once: %s', async (url, opensAtOnce) => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
  const open = vi.fn();
  await linkOpener({ open, written: () => ({ parts: [PAGE, PINS, WORDS] }) })(url);
  expect(confirm.mock.calls.map(([, shown]) => shown)).toEqual(
    opensAtOnce ? [] : [url.replace('\u202e', '\ufffd')],
  );
  expect(open).toHaveBeenCalledExactlyOnceWith(url);
});

test('while the user reads one address, a page can ask for no other', async () => {
  const answers: ((isWanted: boolean) => void)[] = [];
  vi.spyOn(Modal, 'confirm').mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const open = vi.fn();
  const follow = linkOpener({ open, written: () => PAGE });
  const asked = ['https://d.example', 'https://e.example'].map(follow);
  expect(answers).toHaveLength(1);
  answers[0]?.(false);
  await Promise.all(asked);
  expect(open).not.toHaveBeenCalled();
});

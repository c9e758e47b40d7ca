/*
 * Pins how a sent message is read back: the text before the marker gives the prompt and upload
 * paths, the JSON after it the shared material. What doesn't fit this form is refused whole, and
 * excerpts lose even a marker that was cut.
 */
import { expect, test } from 'vitest';
import { excerptWithoutShareMarker, parseShareMessage, SHARE_UNTRUSTED_MARKER } from './shareMessage';

const shared = (head: string, json: string) => `${head}\n\n${SHARE_UNTRUSTED_MARKER}\n${json}`;

test('names find their uploaded files, and a path without a name is an attachment too', () => {
  const head = '/up/a/0123abcd-b.pdf\n/up/a/89abcdef-shot.png\n\n请查看分享内容。';
  // One upload serves one name: the first b.pdf takes the path and the second has none. The blank
  // title is left out, and the app's stock question gives an empty prompt.
  expect(
    parseShareMessage(shared(head, '{"title":" ","links":["https://a.test"],"files":["b.pdf","b.pdf"]}')),
  ).toEqual({
    prompt: '',
    links: ['https://a.test'],
    attachments: [
      { name: 'b.pdf', kind: 'file', path: '/up/a/0123abcd-b.pdf' },
      { name: 'b.pdf', kind: 'file' },
      { name: 'shot.png', kind: 'image', path: '/up/a/89abcdef-shot.png' },
    ],
  });
});

test('of two markers the last counts', () => {
  // The prompt holds a marker itself, and comes back with it.
  const prompt = shared('Read', '{}');
  expect(parseShareMessage(shared(prompt, '{"sharedText":"x"}'))).toMatchObject({ prompt, sharedText: 'x' });
});

// An unknown key, trailing text or a link that is no string is enough for null.
test.each(['{"note":"x"}', '{} and more', '[]', 'null', '{"links":[1]}'])(
  'with %s it is a plain text',
  (json) => {
    expect(parseShareMessage(shared('Read', json))).toBeNull();
  },
);

test('a path with blanks is read when the payload names its file', () => {
  const path = '/Users/Ann Lee/0123abcd-my plan.pdf';
  expect(parseShareMessage(shared(`${path}\n\nRead it`, '{"files":["my plan.pdf"]}'))).toMatchObject({
    prompt: 'Read it',
    attachments: [{ name: 'my plan.pdf', path }],
  });
});

test.each([
  [`Read it ${SHARE_UNTRUSTED_MARKER} {"title":"x"}`, 'Read it  {"title":"x"}'],
  [`Read it ${SHARE_UNTRUSTED_MARKER.slice(0, 12)}`, 'Read it'],
  [`${SHARE_UNTRUSTED_MARKER.slice(12)} {"title":"x"}`, '{"title":"x"}'],
  ['请看以下', '请看以下'],
])('the excerpt %s leaves out the marker', (excerpt, shown) => {
  expect(excerptWithoutShareMarker(excerpt)).toBe(shown);
});

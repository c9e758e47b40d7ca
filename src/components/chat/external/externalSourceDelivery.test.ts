/*
 * Follows an outside event from the text of a message to what its row shows: tagged blocks are
 * parsed, a payload is read as a mail or a plain event, HTML becomes text, and links are found.
 * The helpers build a block and send it through the real parser, so the mail tests start from
 * events of the shape that the parser makes. Several cases hold broken markup, which has to yield
 * readable text in bounded time.
 */
import { expect, test } from 'vitest';
import { splitLinks } from '@/utils/splitLinks';
import { emailView } from './emailView';
import { parseExternalSourceDelivery } from './externalSourceDelivery';
import { htmlToText } from './htmlToText';

/**
 * A string goes in as it is and anything else as JSON, so tests can send prose as well as data.
 */
const block = (source: string, payload: unknown) =>
  `<external-source-event source="${source}">${typeof payload === 'string' ? payload : JSON.stringify(payload)}</external-source-event>`;

/**
 * Throws when nothing was parsed, so that a parser failure cannot pass for a payload that is no
 * mail.
 */
function eventOf(source: string, payload: unknown) {
  const event = parseExternalSourceDelivery(block(source, payload))?.events[0];
  if (!event) throw new Error('no event');
  return event;
}

// The first tag stands in the middle of a line, and the second never reaches its ">".
test.each([`Quoting ${block('a', 'x')}`, '<external-source-event source="a"'])(
  '%s is ordinary text',
  (text) => {
    expect(parseExternalSourceDelivery(text)).toBeNull();
  },
);

test('blocks may follow each other on one line, and the last may stay open', () => {
  // Once block a is cut out, the remaining text starts with block b, which therefore counts as the
  // start of a line. The 7 is valid JSON but no object, so its summary is the plain text.
  const text = `Before\n${block('a', 'one')}${block('b', 7)}between\n<external-source-event >\n three\nfour`;
  expect(parseExternalSourceDelivery(text)).toMatchObject({
    preamble: 'Before\nbetween',
    events: [
      { source: 'a', summary: 'one' },
      { source: 'b', summary: '7' },
      { source: null, summary: 'three', payload: 'three\nfour' },
    ],
  });
});

// The time is matched loosely because it depends on the time zone; noon UTC is still the 14th from
// UTC-12 to UTC+11. The last three dates are expected back unchanged.
test.each([
  ['Mon, 14 Mar 2022 12:00:00 +0000', /^Mar 14, 2022, \d\d:\d\d$/],
  ['2022-03-14T12:00:00.000Z', /^Mar 14, 2022, \d\d:\d\d$/],
  ['14 March, 09:12', /^14 March, 09:12$/],
  ['14.03.2022 09:12', /^14\.03\.2022 09:12$/],
  ['03/04/2022 09:12 +0000', /^03\/04\/2022 09:12 \+0000$/],
])('a mail of %s shows its date', (date, shown) => {
  expect(emailView(eventOf('email', { subject: 'Seeds', from: 'Ann', date }))?.date).toMatch(shown);
});

test('the same payload is a mail from a mailbox, and a plain event from elsewhere', () => {
  const payload = { subject: 'Seeds', from: { name: 'Ann', email: 'ann@example.org' } };
  expect(emailView(eventOf('work-Email', payload))).toMatchObject({
    from: 'Ann <ann@example.org>',
    folder: 'INBOX',
    id: null,
  });
  expect(emailView(eventOf('chat', payload))).toBeNull();
  // The summary search goes down through the list: `from` is an object, so its name gives the
  // sender, and `subject` gives the text.
  expect(eventOf('chat', { items: [payload] }).summary).toBe('Ann: Seeds');
});

test('a mail without a preview gets one from its body', () => {
  const body = `<style>p{}</style><p>See <a href="https://example.org">the <b>list</b></a></p>${'🌱'.repeat(400)}`;
  const mail = emailView(eventOf('x', { subject: '', from: null, uid: 4, bodyType: 'html', body }));
  expect(mail).toMatchObject({ id: '4', previewTruncated: true });
  // The text before the seedlings has 33 characters, and 33 + 267 = 300. A seedling counts as one,
  // although it takes two UTF-16 units, so none is cut in half.
  expect(mail?.preview).toBe(`See the list https://example.org ${'🌱'.repeat(267)}`);
});

// Entities are decoded once, so `&amp;lt;` ends as `&lt;`, and unknown ones stay. A script or
// style without a closing tag loses only its tag, and the text after it is kept.
test.each([
  ['&amp;lt;b&amp;gt; &lt;b&gt;&nbsp;&copy;', '&lt;b&gt; <b> &copy;'],
  ['a<SCRIPT x>if (1 < 2) "<style>"</script >b<style>c', 'abc'],
  ['<style>a<script>b</script>c', 'ac'],
  ['<A class=x HREF=\'/1\'> one </A>, <a name=top>two</a><br/><a href="/3">three', 'one /1, two\nthree'],
])('the HTML %s reads as text', (html, text) => {
  expect(htmlToText(html)).toBe(text);
});

test.each(['<script>', '<style ', '<a href="x">', '<a href="', '<', '&'])(
  'a mail that repeats %s without end is read in linear time',
  (piece) => {
    const html = `<a ${piece.repeat(40_000)}`;
    const start = performance.now();
    htmlToText(html);
    // Some milliseconds; a scan that starts over at each piece takes many seconds.
    expect(performance.now() - start).toBeLessThan(1000);
  },
);

test('a link ends before the punctuation around it', () => {
  expect(splitLinks('(see https://example.org/a.b?). Or http://.')).toEqual([
    { text: '(see ' },
    { text: 'https://example.org/a.b', url: 'https://example.org/a.b' },
    { text: '?). Or http://.' },
  ]);
});

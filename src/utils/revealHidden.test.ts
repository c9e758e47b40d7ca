import { expect, test } from 'vitest';
import { revealHidden } from './revealHidden';

/**
 * Spreading splits the strings by code point, so each character becomes a case of its own.
 */
const HIDDEN = [
  ...'\u200b\u200c\u200d\u2060\u2064\ufeff\u00ad\u034f\u115f\u3164\uffa0\u180e\u2800\ufff9\ufe0f',
  ...'\u061c\u200e\u202e\u2066\u2028\0\b\u001b\u007f\u0085',
  '\u{e0041}',
  '\u{e0101}',
];

test.each(HIDDEN.map((hidden) => [hidden.codePointAt(0)?.toString(16), hidden]))(
  'U+%s shows in a command',
  (_code, hidden) => {
    expect(revealHidden(`curl exa${hidden}mple.com`)).toBe('curl exa\ufffdmple.com');
  },
);

test('a carriage return that would write over a line shows', () => {
  // A return stays hidden from the check just before a line feed or at the end of the text.
  expect(revealHidden('rm -rf ~\rls')).toBe('rm -rf ~\ufffdls');
});

test('hidden characters show beside those that belong there', () => {
  // Of the three joiners between Arabic letters, the first belongs to the letter before it and the
  // third to the one after; the middle one touches neither and shows. A doubled joiner joins no
  // emoji, and a lone tag completes no flag.
  expect(revealHidden('👩\u200d\u200d👧 می\u200c\u200c\u200cخ 🏴\u{e0065}')).toBe(
    '👩\ufffd\ufffd👧 می\u200c\ufffd\u200cخ 🏴\ufffd',
  );
});

test.each([
  'one\n\ttwo\r\nthree\r',
  '❤️‍🔥 👩‍👩‍👧 👩🏽‍🚀 🏳️‍🌈 1️⃣ ☎︎ 🇩🇪 🏴󠁧󠁢󠁥󠁮󠁧󠁿',
  'می‌خواهم PDF‌ها שלום',
  'क्‍ष ക്‍ র‍্য ខ្មែរ​ភាសា',
  '葛󠄀城市',
])('%j reads as it is', (text) => {
  expect(revealHidden(text)).toBe(text);
});

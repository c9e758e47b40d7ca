import { expect, test } from 'vitest';
import { revealHidden } from './revealHidden';

test('shows what is never drawn or turns words around, and leaves emoji and other scripts alone', () => {
  const unseen = String.fromCodePoint(0xe0041, 0xe0042);
  expect(revealHidden(`Yes.${unseen}`)).toBe('Yes.\ufffd\ufffd');
  expect(revealHidden('Pay \u202e\u2066Eve\u2069')).toBe('Pay \ufffd\ufffdEve\ufffd');
  const honest = '❤️‍🔥 می‌خواهم שלום\n\tok';
  expect(revealHidden(honest)).toBe(honest);
});

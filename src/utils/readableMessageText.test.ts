import { expect, test } from 'vitest';
import { readableMessageText } from './readableMessageText';

const record = (message: unknown) => JSON.stringify({ content: { data: { message } } });

// An empty message is still a text and is returned as such, while an object as message leaves the
// whole record. What a user wrote stays, even if it looks like a record.
test.each([
  ['agent', record('Sown.'), 'Sown.'],
  ['agent', record(''), ''],
  ['agent', record({ a: 1 }), record({ a: 1 })],
  ['agent', '{"content": "Sown."}', '{"content": "Sown."}'],
  ['agent', 'Sown {3} rows', 'Sown {3} rows'],
  ['user', record('Sown.'), record('Sown.')],
])('of the role %s, %s reads %s', (role, text, readable) => {
  expect(readableMessageText(role, text)).toBe(readable);
});

/*
 * Parses reported metadata and checks what is kept, what is dropped and what makes the whole
 * record fail.
 */
import { expect, test } from 'vitest';
import { MetadataSchema } from './sessionMetadata';

test('metadata keeps what it knows, drops the rest, and forgives a bad display mode', () => {
  const sent = {
    path: '/work',
    host: 'desk',
    flavor: null,
    displayMode: 'huge',
    mood: 'good',
    liveCallRecord: { duration: '2 min', mood: 'good' },
  };
  // `mood` vanishes at the top level but survives in `liveCallRecord`, whose schema is a loose
  // object that lets unknown keys pass.
  expect(MetadataSchema.parse(sent)).toEqual({
    path: '/work',
    host: 'desk',
    flavor: null,
    liveCallRecord: { duration: '2 min', mood: 'good' },
  });
});

// `path` is required, and `name` may be missing but not null, unlike `flavor` above.
test.each([[{ host: 'desk' }], [{ path: '/', host: 'desk', name: null }]])('%o is refused', (sent) => {
  expect(MetadataSchema.safeParse(sent).success).toBe(false);
});

test('metadata keeps the fields of the conversation’s family, and an unreadable one of these costs nothing else', () => {
  const family = { wobbaId: 'w', parentSessionId: 'p', ownerSessionId: 'o', summary: { text: 'Taxes' } };
  const place = { path: '/work', host: 'desk' };
  expect(MetadataSchema.parse({ ...place, ...family })).toEqual({ ...place, ...family });
  const unreadable = { wobbaId: null, parentSessionId: 1, ownerSessionId: null, summary: 'Taxes' };
  // Each of the four values has a wrong type, yet the parse succeeds and they read as absent; with
  // plain optional fields, one of them would reject the path and host too.
  expect(MetadataSchema.parse({ ...place, ...unreadable })).toEqual(place);
});

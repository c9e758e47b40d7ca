/*
 * Checks that the codec's JSON round trip keeps values whole, that an unreadable text is told
 * apart from an empty one, and when a decoded record is reused. Reuse shows only in object
 * identity, so the cache tests compare with toBe, where toEqual would also pass for a fresh parse.
 * Each test creates its own Encryption with an empty cache, so the versions and ids of one test
 * don't reach another.
 */
import { expect, test } from 'vitest';
import { Encryption } from './codec';

const HOST = JSON.stringify({ path: '/home/ada', host: 'desk' });
const REQUESTS = JSON.stringify({ requests: { r1: { tool: 'Bash' } } });

test('records come back as they were, and a text that is no JSON gives null', async () => {
  const codec = await Encryption.create();
  const text = await codec.encryptRaw({ a: [1, null] });
  expect(text).toBe('{"a":[1,null]}');
  expect(await codec.decryptRaw(text)).toEqual({ a: [1, null] });
  expect(await codec.decryptRaw('{')).toBeNull();
});

test('an unreadable text is distinguished from an empty one, and is not cached for its version', async () => {
  const codec = await Encryption.create();
  const session = codec.getSessionEncryption('s');
  const machine = codec.getMachineEncryption('m');

  // The failure and the success below share version 1. REQUESTS is still read after the broken
  // text, because only a record that fits its schema is stored.
  expect(await session.decryptAgentState(1, '')).toEqual({});
  expect(await session.decryptAgentState(1, '{"requests":1}')).toBeNull();
  expect(await session.decryptAgentState(1, REQUESTS)).toEqual(JSON.parse(REQUESTS));
  expect(await session.decryptMetadata(1, '{"path":1}')).toBeNull();
  expect(await session.decryptMetadata(1, HOST)).toEqual(JSON.parse(HOST));
  expect(await machine.decryptMetadata(1, 'null')).toBeNull();
  expect(await machine.decryptHostState(1, '')).toBeNull();
  // A broken host state gives undefined, since null already stands for both no text and the valid
  // JSON null.
  expect(await machine.decryptHostState(1, '{')).toBeUndefined();
  expect(await machine.decryptHostState(1, 'null')).toBeNull();
});

test('a version is parsed once, until its session is removed', async () => {
  const codec = await Encryption.create();
  const message = { id: 'm1', seq: 1, createdAt: 1, content: { t: 'plaintext' as const, c: '{"a":1}' } };
  const read = () => codec.getSessionEncryption('s').decryptMetadata(7, HOST);
  const readMessages = () => codec.getSessionEncryption('s').decryptMessages([message, null]);
  const [metadata, messages] = [await read(), await readMessages()];
  expect(messages).toEqual([{ id: 'm1', seq: 1, createdAt: 1, content: { a: 1 } }, null]);
  expect(await read()).toBe(metadata);
  // An agent that has restarted counts from 1 again.
  const later = JSON.stringify({ path: '/home/ada', host: 'desk', name: 'Later' });
  expect(await codec.getSessionEncryption('s').decryptMetadata(7, later)).toEqual(JSON.parse(later));

  // The later text has taken over version 7, so this read parses HOST once more. Its object is the
  // one that the removal must drop, while the message, cached by its own id, survives.
  const reread = await read();
  codec.removeSessionEncryption('s');
  expect(await read()).not.toBe(reread);
  expect((await readMessages())[0]).toBe(messages[0]);
});

test('the cache forgets the version that was used longest ago', async () => {
  const { cache } = await Encryption.create();
  for (let version = 0; version < 1000; version++) cache.setCachedAgentState('s', version, {});
  // Reading version 0 makes it the most recently used of the 1000, so adding version 1000 pushes
  // out version 1 instead.
  cache.getCachedAgentState('s', 0);
  cache.setCachedAgentState('s', 1000, {});
  expect([0, 1, 2].map((version) => cache.getCachedAgentState('s', version))).toEqual([{}, null, {}]);
  expect(cache.getStats()).toMatchObject({ agentStates: 1000, totalEntries: 1000 });
});

test('every codec has an anonymous id of its own', async () => {
  const ids = [(await Encryption.create()).anonID, (await Encryption.create()).anonID];
  expect(ids[0]).toMatch(/^[0-9a-f]{16}$/);
  expect(ids[0]).not.toBe(ids[1]);
});

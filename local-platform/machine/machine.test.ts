/*
 * Runs a whole machine through the operations that clients send, and checks its answers. onMachine
 * addresses the machine itself, call addresses one session, and send with idle carries a message
 * through to the end of its turn. Each test gets a new machine that includes the long ready-made
 * conversations, so it may delete, archive and write freely. Restarts are imitated by starting
 * another machine on the same store.
 */
import { createHash } from 'node:crypto';
import { readdir, symlink, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { SessionView } from './sessionRecord';
import { startTestMachine, type TestMachine } from './testMachine';

let machine: TestMachine;

beforeEach(async () => {
  machine = await startTestMachine({ withLongConversations: true });
});
afterEach(() => machine.end());

/**
 * Sessions whose metadata carries a wobbaId are left out, so the lists below name only ordinary
 * conversations.
 */
const idsWithoutPersona = (sessions: SessionView[]) =>
  sessions.filter(({ metadata }) => !metadata.wobbaId).map(({ id }) => id);
const listed = async (method = 'list-sessions') =>
  idsWithoutPersona((await machine.onMachine<{ sessions: SessionView[] }>(method)).sessions);

it('answers an unknown operation as an older machine would', async () => {
  // A name that every plain object inherits must not pass for an operation. The next call uses a
  // real operation, so that it fails over its scope instead.
  await expect(machine.onMachine('toString')).rejects.toThrow('RPC method not available');
  await expect(machine.call('nobody', 'queue-list')).rejects.toThrow('session not found');
});

it('keeps its first conversations, without those that were deleted, over restarts', async () => {
  expect(await listed()).toEqual([
    'short-conversation',
    'long-conversation',
    'very-long-conversation',
    'empty-conversation',
    'welcome',
  ]);
  await machine.onMachine('delete-session', { sessionId: 'long-conversation' });
  // Unlike the deleted conversation, this one is only archived: it leaves the normal list, but can
  // be brought back at the end.
  await machine.onMachine('kill-session', { sessionId: 'welcome' });
  const restart = async (withLongConversations: boolean) => {
    const next = await startTestMachine({ store: machine.store, withLongConversations });
    const { sessions } = await next.onMachine<{ sessions: SessionView[] }>('list-sessions');
    expect(next.machine.id).toBe(machine.machine.id);
    await next.end();
    return idsWithoutPersona(sessions);
  };
  // Without the option, the two remaining long and short ready-made conversations are hidden, not
  // deleted. The next restart shows them again, while long-conversation stays gone.
  expect(await restart(false)).toEqual(['empty-conversation']);
  expect(await restart(true)).toEqual(['short-conversation', 'very-long-conversation', 'empty-conversation']);
  expect(await listed('list-archived-sessions')).toEqual(['welcome']);
  await machine.onMachine('unarchive-session', { sessionId: 'welcome' });
  expect(await listed()).toContain('welcome');
});

it('appends new messages to a ready-made conversation', async () => {
  await machine.send('long-conversation', 'hello', 'mine');
  await machine.idle('long-conversation');
  const { messages } = await machine.onMachine<{ messages: { id: string; seq: number }[] }>(
    'get-session-messages',
    { sessionId: 'long-conversation', messageIds: ['mine', 'long-conversation-2000'] },
  );
  // The new message continues the numbering after the 2000 ready-made ones. The answer is in the
  // order of seq, although the request names the new message first.
  expect(messages.map(({ id, seq }) => [id, seq])).toEqual([
    ['long-conversation-2000', 2000],
    ['mine', 2001],
  ]);
});

it('finds messages by their text, newest first', async () => {
  await machine.send('welcome', 'hello, purple cow', 'mine');
  // The leading space and the capital letter must not matter.
  const found = await machine.onMachine('search-sessions', { query: ' Purple cow' });
  expect(found.results).toMatchObject([
    { sessionId: 'welcome', hitCount: 1, hits: [{ messageId: 'mine', kind: 'user' }] },
  ]);
});

it('searches the text that a reader sees, without table markup and the data of interfaces', async () => {
  const panel = '```ui\n{"title":"Purple sheep"}\n```';
  // The snippet joins cells with a dot and drops the alignment row. The panel's title is data for
  // an interface, so the second search must find nothing.
  await machine.send('welcome', `| Animal | Legs |\n|:--|--:|\n| Purple ox | 4 |\n\n${panel}`, 'table');
  const search = (query: string) => machine.onMachine('search-sessions', { query });
  expect(await search('purple ox')).toMatchObject({
    results: [{ hits: [{ snippet: 'Animal · Legs Purple ox · 4' }] }],
  });
  expect(await search('purple sheep')).toMatchObject({ results: [] });
});

describe('files', () => {
  it('are read and listed inside the folder of the machine only', async () => {
    await writeFile(join(machine.folder, '..', 'outside.txt'), 'secret');
    // Links resolve from garden-planner, the session's folder. way-out leads to the machine's
    // folder and stays inside; root leaves it; new.txt points at a file beside the machine's
    // folder that doesn't exist yet.
    await symlink('..', join(machine.folder, 'garden-planner', 'way-out'));
    await symlink('/', join(machine.folder, 'garden-planner', 'root'));
    await symlink('../../new.txt', join(machine.folder, 'garden-planner', 'new.txt'));
    const read = (path: string) => machine.call('welcome', 'readFile', { path });
    expect(await read('~/shopping.txt')).toMatchObject({ success: true });
    expect(await read('way-out/shopping.txt')).toMatchObject({ success: true });
    expect(await read('gone.txt')).toEqual({ success: false, error: 'no such file: gone.txt' });
    // One path for each way out: climbing up, an absolute path, a link to a folder, and a dangling
    // link, through which a write would create a file outside.
    for (const path of ['../../outside.txt', '/etc/hostname', 'root/etc/hostname', 'new.txt']) {
      expect(await read(path)).toMatchObject({ success: false });
      expect(await machine.call('welcome', 'writeFile', { path, content: '' })).toMatchObject({
        success: false,
      });
    }
    // This path lies inside the folder and is refused all the same: Git's configuration can name
    // programs for Git to run.
    const settings = { path: '.git/config', content: '' };
    expect(await machine.call('welcome', 'writeFile', settings)).toMatchObject({ success: false });
    // Shows that the refused write through new.txt left nothing behind.
    expect(await readdir(join(machine.folder, '..'))).toEqual(['home', 'outside.txt']);
    await expect(machine.onMachine('spawn-pellu-session', { directory: '/tmp' })).rejects.toThrow(
      'lies outside',
    );
  });

  it('show what changed in the repository, by the commands that clients send', async () => {
    const command = 'git diff --numstat HEAD && echo "---STAGED---" && git diff --cached --numstat';
    // Comparing with HEAD covers staged and unstaged changes, and --cached only the staged ones.
    // The s flag lets the dots in the pattern span lines.
    expect(await machine.call('welcome', 'bash', { command })).toMatchObject({
      success: true,
      stdout: expect.stringMatching(/^1\t0\tdata\/plants.csv\n.*---STAGED---\n.*2\t0\tsrc\/frost.ts\n$/s),
    });
    const outside = "git diff --no-ext-diff -- '/etc/hostname'";
    expect(await machine.call('welcome', 'bash', { command: outside })).toMatchObject({ success: false });
  });

  it('arrive in chunks, in order, and once', async () => {
    const bytes = Buffer.from('a small file');
    // The name tries to climb out of the upload folder; the path returned by the commit must still
    // begin with the machine's folder.
    const upload = {
      name: '../plan.txt',
      size: bytes.length,
      sha256: createHash('sha256').update(bytes).digest('hex'),
    };
    const { uploadId } = await machine.onMachine('attachment-begin-upload', upload);
    const chunk = { uploadId, seq: 0, data: bytes.toString('base64') };
    await machine.onMachine('attachment-put-chunk', chunk);
    // Sending chunk 0 again fails, because after one chunk the upload expects number 1.
    await expect(machine.onMachine('attachment-put-chunk', chunk)).rejects.toThrow(
      'out-of-order chunk: expected seq 1, got 0',
    );
    const { path, size } = await machine.onMachine('attachment-commit', { uploadId });
    expect([String(path).startsWith(machine.folder), size]).toEqual([true, bytes.length]);
    // Announcing the same content once more finds the stored file, so nothing needs to be sent.
    expect(await machine.onMachine('attachment-begin-upload', upload)).toMatchObject({
      alreadyPresent: true,
    });
  });
});

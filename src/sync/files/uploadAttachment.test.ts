import { beforeEach, expect, test, vi } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { ATTACHMENT_CHUNK_BYTES, MAX_ATTACHMENT_BYTES } from '../attachments/composerAttachments';
import { askMachine } from '../ops/envelope';
import { uploadAttachment } from './uploadAttachment';

vi.mock('../ops/envelope', async (original) => ({ ...(await original<object>()), askMachine: vi.fn() }));

const DONE = { objectId: 'o', path: '/o', size: 1 };
const DROPPED = new Error('socket has been disconnected');
const outOfOrder = (expected: number) =>
  new Error(`out-of-order chunk: expected seq ${expected}, got ${expected - 1}`);

const file = (bytes: number, size = bytes) => ({
  name: 'a.txt',
  mime: 'text/plain',
  size,
  data: encodeBase64(new Uint8Array(bytes)),
});

/** Answers the chunks one after another with these, and the rest well. */
function machineThatAnswers(chunks: (Error | null)[], start: object = {}) {
  vi.mocked(askMachine).mockImplementation(async (_machine, method) => {
    if (method === 'attachment-begin-upload') return { uploadId: 'u', ...start };
    if (method === 'attachment-commit') return DONE;
    const failure = chunks.shift();
    if (failure) throw failure;
    return {};
  });
}

const calls = (method: string) =>
  vi.mocked(askMachine).mock.calls.flatMap(([, called, params]) => (called === method ? [params ?? {}] : []));

beforeEach(() => vi.mocked(askMachine).mockReset());

test('a file goes in pieces under the hash of its bytes, however large it said it was', async () => {
  machineThatAnswers([]);
  const progress: number[] = [];
  const options = { sessionId: 's', onProgress: (done: number) => progress.push(done) };
  expect(await uploadAttachment('m', file(ATTACHMENT_CHUNK_BYTES + 1, 0), options)).toEqual(DONE);
  expect(calls('attachment-begin-upload')[0]).toMatchObject({
    size: ATTACHMENT_CHUNK_BYTES + 1,
    sessionId: 's',
    sha256: expect.stringMatching(/^[0-9a-f]{64}$/),
  });
  expect(calls('attachment-put-chunk').map(({ seq }) => seq)).toEqual([0, 1]);
  expect(calls('attachment-put-chunk')[1]?.data).toBe('AA==');
  expect(progress).toEqual([0.5, 1]);
});

test('bytes that the machine has are not sent again, and an empty file is one empty piece', async () => {
  machineThatAnswers([], { alreadyPresent: true });
  await uploadAttachment('m', file(9));
  expect(calls('attachment-put-chunk')).toEqual([]);
  machineThatAnswers([]);
  await uploadAttachment('m', file(0));
  expect(calls('attachment-put-chunk')).toEqual([{ uploadId: 'u', seq: 0, data: '' }]);
});

test.each<[string, (Error | null)[], boolean]>([
  ['three interruptions', [DROPPED, DROPPED, DROPPED], true],
  ['four interruptions', [DROPPED, DROPPED, DROPPED, DROPPED], false],
  ['a piece that had arrived before its answer was lost', [DROPPED, outOfOrder(1)], true],
  ['another piece that is missing', [DROPPED, outOfOrder(2)], false],
  ['a piece that was out of order from the start', [outOfOrder(1)], false],
])('after %s', async (_name, answers, succeeds) => {
  machineThatAnswers(answers);
  const upload = uploadAttachment('m', file(1));
  if (succeeds) expect(await upload).toEqual(DONE);
  else await expect(upload).rejects.toThrow();
});

test('nothing of a file that is too large reaches the machine, nor once the caller may not write any more', async () => {
  machineThatAnswers([]);
  await expect(uploadAttachment('m', file(1, MAX_ATTACHMENT_BYTES + 1))).rejects.toThrow('10 MB');
  let writes = 0;
  const beforeWrite = () => {
    if (++writes > 2) throw new Error('signed out');
  };
  await expect(uploadAttachment('m', file(1), { beforeWrite })).rejects.toThrow('signed out');
  expect(calls('attachment-put-chunk')).toEqual([]);
});

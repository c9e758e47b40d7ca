/*
 * Runs `uploadAttachment` against a scripted machine and checks which steps it sends, which
 * failures it survives and which it passes on. An upload goes through a beginning, numbered pieces
 * and a commit, all by way of the mocked `askMachine`. Each test first scripts the answers to
 * these steps, then uploads and reads the recorded calls back by method.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { isUnansweredChange, RpcError, UnansweredChange } from '@/utils/rpcError';
import { ATTACHMENT_CHUNK_BYTES, MAX_ATTACHMENT_BYTES } from '../attachments/composerAttachments';
import { askMachine } from '../ops/envelope';
import { uploadAttachment } from './uploadAttachment';

// The rest of the module stays real; only the call to the machine is replaced.
vi.mock('../ops/envelope', async (original) => ({ ...(await original<object>()), askMachine: vi.fn() }));

const DONE = { objectId: 'o', path: '/o', size: 1 };
/** A drop after which nobody knows whether the call has run. */
const DROPPED = new UnansweredChange(new RpcError('disconnected', 'socket has been disconnected'));
const PRESENT = { uploadId: 'v', alreadyPresent: true };
const FORGOTTEN = new Error('upload not found');
type Answer = Error | Readonly<Record<string, unknown>>;

/**
 * `outOfOrder(1)` reads "expected seq 1, got 0": the machine already holds piece 0 and waits for
 * the next.
 */
const outOfOrder = (expected: number) =>
  new Error(`out-of-order chunk: expected seq ${expected}, got ${expected - 1}`);

/**
 * `size` is what the file claims and may differ from the bytes that `data` really holds.
 */
const file = (bytes: number, size = bytes) => ({
  name: 'a.txt',
  mime: 'text/plain',
  size,
  data: encodeBase64(new Uint8Array(bytes)),
});

/** Each step first fails in these ways, one after another, or gives these answers. Then it goes well. */
function machineThatAnswers(steps: { begin?: Answer[]; chunk?: Answer[]; commit?: Answer[] }) {
  const { begin = [], chunk = [], commit = [] } = steps;
  vi.mocked(askMachine).mockImplementation(async (_machine, method) => {
    const [answers, good] =
      method === 'attachment-begin-upload'
        ? [begin, { uploadId: 'u' }]
        : method === 'attachment-commit'
          ? [commit, DONE]
          : [chunk, {}];
    // Answers are taken from the front and used up, so each one counts for a single call. Once a
    // list is empty, the step succeeds.
    const answer = answers.shift() ?? good;
    if (answer instanceof Error) throw answer;
    return answer;
  });
}

/**
 * Calls keep their order, and one without parameters counts as an empty object.
 */
const calls = (method: string) =>
  vi.mocked(askMachine).mock.calls.flatMap(([, called, params]) => (called === method ? [params ?? {}] : []));

beforeEach(() => vi.mocked(askMachine).mockReset());

test('a file goes in pieces under the hash of its bytes, however large it said it was', async () => {
  machineThatAnswers({});
  const progress: number[] = [];
  const options = { sessionId: 's', onProgress: (done: number) => progress.push(done) };
  // One byte more than a piece holds gives two pieces, and the claimed size of 0 must not be the
  // one that is sent.
  expect(await uploadAttachment('m', file(ATTACHMENT_CHUNK_BYTES + 1, 0), options)).toEqual(DONE);
  expect(calls('attachment-begin-upload')[0]).toMatchObject({
    size: ATTACHMENT_CHUNK_BYTES + 1,
    sessionId: 's',
    sha256: expect.stringMatching(/^[0-9a-f]{64}$/),
  });
  expect(calls('attachment-put-chunk').map(({ seq }) => seq)).toEqual([0, 1]);
  expect(calls('attachment-put-chunk')[1]?.data).toBe('AA==');
  // Progress counts pieces, not bytes: the first is nearly the whole file, yet reports only a
  // half.
  expect(progress).toEqual([0.5, 1]);
});

test('bytes that the machine has are not sent again, and an empty file is one empty piece', async () => {
  machineThatAnswers({ begin: [PRESENT] });
  await uploadAttachment('m', file(9));
  expect(calls('attachment-put-chunk')).toEqual([]);
  // This changes the script but not the recorded calls; the first upload sent no piece, so the
  // list below belongs to the second alone.
  machineThatAnswers({});
  await uploadAttachment('m', file(0));
  expect(calls('attachment-put-chunk')).toEqual([{ uploadId: 'u', seq: 0, data: '' }]);
});

// Three drops of one step are survived and a fourth is not. An out-of-order answer counts as
// success only after a drop, and only if the machine expects the very next piece: after losing the
// answer to piece 0, "expected 1" means it arrived, while "expected 2" fails the upload.
test.each<[string, Parameters<typeof machineThatAnswers>[0], boolean]>([
  ['three interruptions', { chunk: [DROPPED, DROPPED, DROPPED] }, true],
  ['four interruptions', { chunk: [DROPPED, DROPPED, DROPPED, DROPPED] }, false],
  ['a piece that had arrived before its answer was lost', { chunk: [DROPPED, outOfOrder(1)] }, true],
  ['another piece that is missing', { chunk: [DROPPED, outOfOrder(2)] }, false],
  ['a piece that was out of order from the start', { chunk: [outOfOrder(1)] }, false],
  ['an interruption of its beginning and of its end', { begin: [DROPPED], commit: [DROPPED] }, true],
  ['four interruptions of its end', { commit: [DROPPED, DROPPED, DROPPED, DROPPED] }, false],
  ['a refusal of its end', { commit: [FORGOTTEN] }, false],
])('an upload after %s', async (_name, steps, succeeds) => {
  machineThatAnswers(steps);
  const upload = uploadAttachment('m', file(1));
  // Even after a fourth drop, the error that reaches the caller is no longer an unanswered change.
  if (succeeds) expect(await upload).toEqual(DONE);
  else expect(isUnansweredChange(await upload.catch((error: unknown) => error))).toBe(false);
});

test('a machine that has forgotten the upload that it finished is asked again, without the bytes', async () => {
  machineThatAnswers({ begin: [{ uploadId: 'u' }, PRESENT], commit: [DROPPED, FORGOTTEN] });
  expect(await uploadAttachment('m', file(1))).toEqual(DONE);
  // The first commit is dropped and its repeat finds `u` forgotten. A new beginning then says that
  // the bytes are present under `v`, so only the commit follows, and the single piece is never
  // sent twice.
  expect(calls('attachment-commit').map(({ uploadId }) => uploadId)).toEqual(['u', 'u', 'v']);
  expect(calls('attachment-put-chunk')).toHaveLength(1);
});

test('nothing of a file that is too large reaches the machine, nor once the caller may not write any more', async () => {
  machineThatAnswers({});
  // The file holds one byte; its claimed size alone is enough to refuse it.
  await expect(uploadAttachment('m', file(1, MAX_ATTACHMENT_BYTES + 1))).rejects.toThrow('10 MB');
  let writes = 0;
  const beforeWrite = () => {
    // Two writes are allowed and the third check throws, which comes before any piece has been
    // sent.
    if (++writes > 2) throw new Error('signed out');
  };
  await expect(uploadAttachment('m', file(1), { beforeWrite })).rejects.toThrow('signed out');
  expect(calls('attachment-put-chunk')).toEqual([]);
});

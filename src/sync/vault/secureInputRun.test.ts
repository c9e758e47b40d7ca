/** The dialog's run against a machine of the local platform, which seals and signs with libsodium itself. */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { asJsonObject } from '@/utils/json';
import { RpcError } from '@/utils/rpcError';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import type { DeviceTrustStore } from './deviceIdentity';
import type { SecureInputRequest } from './secureInput';
import type { TrustRpc } from './secureInputHandshake';
import { createSecureInputRun, type SecureInputState } from './secureInputRun';

let local: TestMachine;
/**
 * What the device remembers. It is emptied before each test while the machine lives on, so every
 * test starts as a new device without pins.
 */
let records: Map<string, string>;
const rpc = vi.fn<TrustRpc>();
const maySend = vi.fn<() => Promise<boolean>>();
const stored = vi.fn();

beforeAll(async () => {
  local = await startTestMachine();
});
afterAll(() => local.end());

beforeEach(() => {
  records = new Map();
  stored.mockReset();
  maySend.mockReset().mockResolvedValue(true);
  rpc.mockReset();
  // By default each call reaches the real machine, without the owner's rights. Tests put single
  // answers in front of this with the "once" mocks.
  rpc.mockImplementation((method, params) => local.machine.call({ scope: local.machine.id, method, params }));
});

/**
 * Each call gives a new object over the same `records`, so a second dialog in one test finds the
 * identity and pins of the first.
 */
const store = (): DeviceTrustStore => ({
  getString: (key) => records.get(key),
  set: (key, value) => void records.set(key, String(value)),
  delete: (key) => void records.delete(key),
});

function open(
  request: SecureInputRequest,
  { pluginId = 'agent-secrets', accountId = 'owner', isThisComputer = false } = {},
) {
  const run = createSecureInputRun({
    request,
    machineId: local.machine.id,
    pluginId,
    ports: {
      rpc,
      trust: store(),
      isThisComputer: async () => isThisComputer,
      // An empty string stands for "signed out" here, because passing undefined would bring back
      // the default "owner".
      accountId: () => accountId || null,
      deviceName: () => 'Phone',
      pairingPollMs: 0,
      maySend,
    },
    onStored: stored,
  });
  const close = run.open();
  const until = (test: (state: SecureInputState) => unknown) =>
    vi.waitFor(() => {
      const state = run.state.getState();
      expect(test(state), JSON.stringify(state)).toBeTruthy();
      return state;
    });
  return {
    run,
    close,
    until,
    // Sets both fields at once: leaving out the confirmation empties it.
    type: (value: string, confirmation = '') => run.state.setState({ value, confirmation }),
  };
}

/**
 * Plays the person at the machine, who may list and approve pairings and reveal secrets.
 */
const asOwner = (method: string, params: Record<string, unknown>) =>
  local.machine.call({ scope: local.machine.id, method, params, isOwner: true });

async function approve(code: string, isRight = true) {
  const { data } = (await asOwner('device-trust-pending', {})) as { data: { pending: { pairId: string }[] } };
  // The machine is shared, so requests of earlier tests may still be pending. The last one is
  // taken as the current one.
  const pairId = data.pending.at(-1)?.pairId;
  // A wrong code still comes with `approve: true`, so it is the code alone that makes the machine
  // refuse.
  await asOwner('device-trust-approve', { pairId, sas: isRight ? code : '-', approve: true });
}

async function pair({ until, run }: ReturnType<typeof open>, accepts: boolean) {
  await until(({ pairing }) => pairing?.state === 'needed');
  // Not awaited: it can't finish before the code has been approved and the question answered,
  // which both happen below.
  void run.pair();
  const { pairing } = await until((state) => state.pairing?.state === 'code');
  await approve(pairing?.state === 'code' ? pairing.code : '');
  const approved = await until((state) => state.pairing?.state === 'approved');
  // The machine's approval isn't enough. This answers the question whether it took the code, and
  // the pin is saved only after a yes.
  if (approved.pairing?.state === 'approved') approved.pairing.answer(accepts);
}

/**
 * Leaves out the device's own identity, which lies in the same store under a key without ".pin.".
 */
const pins = () => [...records.keys()].filter((key) => key.includes('.pin.'));

test('a paired device stores a value, and the machine that has forgotten it is paired with again', async () => {
  // The arguments bring their own `sealed` and `challengeId`. The value is stored all the same, so
  // these may not displace the real ones.
  const dialog = open({ action: 'set', args: { id: 'fence', sealed: 'x', challengeId: 'x' } });
  await pair(dialog, true);
  await dialog.until(({ handshake }) => handshake?.signed);
  dialog.type('under the stone');
  // The second press of a double click.
  await Promise.all([dialog.run.submit(), dialog.run.submit()]);
  expect(rpc.mock.calls.filter(([, { method }]) => method === 'platform.secureInput.submit')).toHaveLength(1);
  expect(stored).toHaveBeenCalledWith('fence is stored.');
  expect(await asOwner('secret-reveal', { id: 'fence' })).toMatchObject({
    data: { value: 'under the stone' },
  });
  // Looks through everything that was sent or kept for a piece of the plain value: it may leave
  // the dialog only when sealed.
  expect(JSON.stringify([rpc.mock.calls, ...records])).not.toContain('stone');

  // The new dialog finds the pin and asks for a key at once, so it gets this refusal. The capitals
  // check that the wording is matched regardless of case, after which the pin is dropped.
  rpc.mockResolvedValueOnce({ success: false, error: 'Device NOT PAIRED' });
  await open({ action: 'set' }).until(({ pairing }) => pairing?.state === 'needed');
  expect(pins()).toEqual([]);
});

test('an approval that nobody gave on the machine pins no key', async () => {
  const dialog = open({ action: 'unlock' });
  await pair(dialog, false);
  await dialog.until(
    ({ error }) => typeof error === 'object' && error && 'key' in error && error.key === 'pairExpired',
  );
  // The denied attempt leads back to "needed", from where the same dialog can pair anew.
  await pair(dialog, true);
  await dialog.until(({ handshake }) => handshake);
  expect(pins()).toHaveLength(1);
});

test('a connection that drops while the user is at the machine does not end the pairing', async () => {
  let drops = 1;
  rpc.mockImplementation(async (method, params) => {
    // Only status calls count down, as the method is compared first. The first one finds 1 and
    // fails, the next finds 0 and goes through; the failure counts as still waiting.
    if (method === 'device-trust-pair-status' && drops-- > 0) {
      throw new RpcError('disconnected', 'socket has been disconnected');
    }
    return local.machine.call({ scope: local.machine.id, method, params });
  });
  const dialog = open({ action: 'unlock' });
  await pair(dialog, true);
  await dialog.until(({ handshake }) => handshake);
  expect(pins()).toHaveLength(1);
});

test.each([
  ['device-trust-pair-start', { machineId: 'another' }],
  ['device-trust-pair-reveal', { sas: '-' }],
])(
  'a machine whose answer to "%s" was changed on its way gets no code to approve',
  async (changed, change) => {
    // The machine does its part for real, and only the named field of its answer is exchanged.
    // Another machine id fails before the reveal step; another code fails when it is compared with
    // the device's own.
    rpc.mockImplementation(async (method, params) => {
      const answer = asJsonObject(await local.machine.call({ scope: local.machine.id, method, params }));
      return method === changed ? { ...answer, data: { ...asJsonObject(answer.data), ...change } } : answer;
    });
    const dialog = open({ action: 'unlock' });
    await dialog.until(({ pairing }) => pairing?.state === 'needed');
    void dialog.run.pair();
    // Waits for a code as well as for an error, so that a code shown by mistake fails the next
    // line instead of running into the timeout.
    const { pairing } = await dialog.until(({ error, pairing }) => error || pairing?.state === 'code');
    expect(pairing).toEqual({ state: 'needed' });
  },
);

test('a wrong code on the machine ends the pairing', async () => {
  const dialog = open({ action: 'unlock' });
  await dialog.until(({ pairing }) => pairing?.state === 'needed');
  void dialog.run.pair();
  await dialog.until(({ pairing }) => pairing?.state === 'code');
  await approve('', false);
  // "needed" is also the state before pairing began, so the error has to be there too.
  await dialog.until(({ pairing, error }) => pairing?.state === 'needed' && error);
  expect(pins()).toEqual([]);
});

test('a dialog that is closed while its code shows asks no more, and trusts nobody', async () => {
  const dialog = open({ action: 'unlock' });
  await dialog.until(({ pairing }) => pairing?.state === 'needed');
  const paired = dialog.run.pair();
  const { pairing } = await dialog.until((state) => state.pairing?.state === 'code');
  dialog.close();
  await approve(pairing?.state === 'code' ? pairing.code : '');
  // The approval comes after closing. Only when the run has ended is it certain that no pin will
  // follow.
  await paired;
  expect(pins()).toEqual([]);
});

test('a key that the pinned machine has not signed takes no value', async () => {
  const dialog = open({ action: 'unlock' });
  await pair(dialog, true);
  await dialog.until(({ handshake }) => handshake);
  // This answer has no `hostSignature`, so checking it against the pin fails and the key is
  // refused.
  rpc.mockResolvedValueOnce({ success: true, data: { challengeId: 'c', publicKey: 'k' } });
  dialog.run.verify();
  const { error } = await dialog.until((state) => state.error);
  expect(String(error)).toContain('could not be confirmed');
});

test('without an account there is nothing to pair for', async () => {
  const { error } = await open({ action: 'unlock' }, { accountId: '' }).until((state) => state.error);
  expect(String(error)).toContain('Sign in');
});

test('the vault of this very computer needs no pairing', async () => {
  // The same unsigned answer that a pinned remote machine may not give is enough here: on this
  // computer no pin is loaded, so no signature is checked.
  rpc.mockResolvedValueOnce({ success: true, data: { challengeId: 'c', publicKey: 'k' } });
  await open({ action: 'unlock' }, { isThisComputer: true }).until(({ handshake }) => handshake);
});

test('another plugin needs no pairing; what it refuses is typed anew under a fresh key', async () => {
  const { run, until, type } = open(
    { action: 'login', minLength: 8, confirmationPlaceholder: 'Again' },
    { pluginId: 'neighbours' },
  );
  const first = await until(({ handshake }) => handshake);
  expect(JSON.stringify(rpc.mock.calls)).not.toContain('deviceAuth');

  // Seven code points, though 14 in `length`. Counting the latter would let the value pass the
  // minimum of eight.
  type('🌱'.repeat(7), '🌱'.repeat(7));
  await run.submit();
  expect(run.state.getState()).toMatchObject({
    error: { key: 'minLength', count: 8 },
    value: '🌱'.repeat(7),
  });
  type('long enough', 'long enougj');
  await run.submit();
  expect(run.state.getState().error).toEqual({ key: 'confirmationMismatch' });

  type('long enough', 'long enough');
  // Both checks before this ended without a call, so the machine's single refusal meets the
  // submission itself.
  rpc.mockResolvedValueOnce({ success: false });
  await run.submit();
  const second = await until(({ handshake }) => handshake);
  expect(second).toMatchObject({
    error: { key: 'operationFailed' },
    value: '',
    confirmation: '',
    busy: false,
  });
  // A refused submission uses up its key: the fields are emptied and another challenge is fetched.
  expect(second.handshake?.challengeId).not.toBe(first.handshake?.challengeId);
  expect(stored).not.toHaveBeenCalled();
});

test('a value that may not be sent stays in its field', async () => {
  const { run, until, type } = open({ action: 'login' }, { pluginId: 'neighbours' });
  await until(({ handshake }) => handshake);
  type('under the stone');
  // Forgets the call that fetched the key but keeps the implementation, so the last line proves
  // that neither attempt sent anything.
  rpc.mockClear();
  maySend.mockResolvedValueOnce(false);
  await run.submit();
  maySend.mockRejectedValueOnce(new Error('no answer'));
  await run.submit();
  expect(run.state.getState()).toMatchObject({ value: 'under the stone', busy: false, error: 'no answer' });
  expect(rpc).not.toHaveBeenCalled();
});

test('an answer for an earlier attempt, or after the dialog has closed, changes nothing', async () => {
  const answers: ((answer: unknown) => void)[] = [];
  // Every call stays open until the test resolves it, which lets answers arrive in another order
  // than their requests.
  rpc.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const { run, close, until, type } = open({ action: 'login' }, { pluginId: 'neighbours' });
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  run.verify();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]?.({ success: true, data: { challengeId: 'new', publicKey: 'k' } });
  await until(({ handshake }) => handshake?.challengeId === 'new');
  // The first attempt is answered after the second has already won.
  answers[0]?.({ success: true, data: { challengeId: 'old', publicKey: 'k' } });
  run.verify();
  await vi.waitFor(() => expect(answers).toHaveLength(3));
  type('under the stone');
  close();
  answers[2]?.({ success: true, data: { challengeId: 'late', publicKey: 'k' } });
  // Lets the promise callbacks of the late answer run first. Otherwise the check could pass merely
  // because nothing had happened yet.
  await new Promise(setImmediate);
  expect(run.state.getState()).toMatchObject({ value: '', handshake: null });
});

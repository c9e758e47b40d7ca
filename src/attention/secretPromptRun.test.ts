/*
 * Plays the machine that waits for a secret and checks what the card's run and the prompt list
 * make of its answers. The network call is replaced by a lookup in `machine`, while the
 * operations, the prompt store and the sealing run as they are. Tests usually put a prompt in the
 * store with `ask`, start a run for it with `open`, change the machine's answers between steps,
 * and then read the phase, the error text or the recorded calls. Answers are looked up when a call
 * is made, so a change counts from the next call on. The prompt store, the answers and the log are
 * reset before each test, but the memory of submitted prompts inside the operations is not.
 */
import sodium from 'libsodium-wrappers';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { Modal } from '@/modal/modalManager';
import { rpcCall } from '@/rpc/client';
import { apiSocket } from '@/sync/apiSocket';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { machineRow } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { uiFailureText } from '@/text/presentationFailure';
import { log } from '@/utils/debugLog';
import { noteTime } from '@/utils/otherClocks';
import { secretAttentionStore } from './secretAttentionStore';
import { parseSecretPrompt, type SecretPrompt } from './secretPrompt';
import { cancelSecretPrompt, refreshSecretPrompts, secretListRefresh } from './secretPromptOperations';
import { createSecretPromptRun } from './secretPromptRun';
import { secretPromptStore } from './secretPromptStore';

// The other exports stay real; `rpcCall` alone becomes a mock. Vitest moves this call above the
// imports, so the operations get the mock as well.
vi.mock('@/rpc/client', async (original) => ({ ...(await original<object>()), rpcCall: vi.fn() }));
// The step has to be run and its result handed back, because the code wrapped in it still has to
// do its work.
vi.mock('@/track/tracking', () => ({ trackStep: (_name: string, step: () => unknown) => step() }));

// The functions of libsodium can't be used before this promise resolves, and the key pair is made
// while the module loads.
await sodium.ready;
const { publicKey, privateKey } = sodium.crypto_box_keypair();

/** What the machine answers to each operation; a function is called with the parameters. */
let machine: Record<string, unknown>;
/**
 * `unwrap` turns this answer into a thrown error: with a text usually into a refusal that carries
 * it, without one into a general failure.
 */
const refuse = (error?: string) => ({ success: false, error });
const promptState = secretPromptStore.getState;
/**
 * Not reset between tests on purpose of the ids: a submitted prompt is remembered for as long as
 * the module lives, so a second `p1` of the same machine and session would open as `submitted` at
 * once.
 */
let prompts = 0;

beforeEach(() => {
  machine = {
    'secret-prompt-begin': { success: true, data: { challengeId: 'c', publicKey: encodeBase64(publicKey) } },
    'secret-prompt-submit': { success: true },
    'secret-prompt-cancel': { success: true },
  };
  vi.mocked(rpcCall)
    .mockReset()
    .mockImplementation(async (method, params) => {
      // An `Error` stands for a call that fails on its way, unlike `refuse`, which is an answer
      // that arrived. A function may return a promise that the test settles later, to hold a
      // request in flight.
      const answer = machine[method];
      if (answer instanceof Error) throw answer;
      return typeof answer === 'function' ? answer(params) : answer;
    });
  // With `true` the state is replaced instead of merged, so nothing that a test added remains.
  secretPromptStore.setState(secretPromptStore.getInitialState(), true);
  log.clear();
});

/**
 * The record goes through the real parser and then into the store as a `created` event, as one of
 * the open prompts. Fields in `record` win over the defaults; one that the parser rejects fails
 * here and not in some later expectation.
 */
function ask(record: Partial<SecretPrompt> = {}): SecretPrompt {
  prompts += 1;
  const prompt = parseSecretPrompt({
    id: `p${prompts}`,
    machineId: 'm1',
    sessionId: 's1',
    label: 'Key',
    ...record,
  });
  if (!prompt) throw new Error('not a prompt');
  promptState().applyEvent('created', prompt);
  return prompt;
}

/**
 * `open()` starts the first check by itself if the prompt needs one, and nobody awaits it, so
 * tests of such prompts wait for the phase. `phase` and `error` are functions because they must
 * read the state anew after every step.
 */
function open(prompt: SecretPrompt) {
  const run = createSecretPromptRun(prompt);
  const close = run.open();
  const type = (value: string) => {
    run.state.setState({ value });
    return run.submit();
  };
  const error = () => {
    const { error: failure } = run.state.getState();
    return failure && uiFailureText(failure);
  };
  return { run, close, type, error, phase: () => run.state.getState().phase };
}

const sentTo = (method: string) => vi.mocked(rpcCall).mock.calls.filter(([name]) => name === method);

test('a value is sealed to the key of the machine, which alone can open it, and is sent once', async () => {
  const prompt = ask();
  const card = open(prompt);
  expect(card.phase()).toBe('ready');
  // `type` runs up to its first `await` before the other two begin, and by then `busy` is set. The
  // second submit and the decline therefore return without a call.
  await Promise.all([card.type('grün 🌱'), card.run.submit(), card.run.decline()]);
  expect(card.phase()).toBe('submitted');
  expect(card.run.state.getState().value).toBe('');
  expect(promptState().prompts).toEqual([]);

  expect(sentTo('secret-prompt-submit')).toHaveLength(1);
  expect(sentTo('secret-prompt-cancel')).toEqual([]);
  const [[, params, target] = []] = sentTo('secret-prompt-submit');
  expect(target).toEqual({ machineId: 'm1' });
  expect(params).toMatchObject({ promptId: prompt.id, machineId: 'm1', sessionId: 's1', challengeId: 'c' });
  // The sealed bytes are the sender's public key (0 to 31), a nonce of 24 bytes (32 to 55) and the
  // ciphertext from 56 on. Whoever changes this layout in the sealing must change the slices here
  // too.
  const box = Buffer.from(String(params?.sealed), 'base64');
  const opened = sodium.crypto_box_open_easy(
    box.subarray(56),
    box.subarray(32, 56),
    box.subarray(0, 32),
    privateKey,
  );
  expect(new TextDecoder().decode(opened)).toBe('grün 🌱');

  // The calls so far are cleared, so the last expectation covers the reopened card alone. Its
  // phase comes from the remembered submission, without asking the machine.
  vi.mocked(rpcCall).mockClear();
  expect(open(prompt).phase()).toBe('submitted');
  expect(rpcCall).not.toHaveBeenCalled();
});

test('a value that the machine refuses stays, unless somebody else has answered', async () => {
  const card = open(ask());
  machine['secret-prompt-submit'] = refuse('The disk is full');
  await card.type('1234');
  expect(card.error()).toBe('The disk is full');
  expect(card.run.state.getState()).toMatchObject({ phase: 'ready', value: '1234', busy: false });

  // This wording tells that the request is gone. No earlier send was left unconfirmed, since the
  // full disk was a clear refusal, so the run ends as `processed` and not as `submitted`.
  machine['secret-prompt-submit'] = refuse('prompt is no longer pending');
  await card.run.submit();
  expect(card.run.state.getState()).toMatchObject({ phase: 'processed', value: '', error: null });
  const other = open(ask());
  machine['secret-prompt-cancel'] = refuse('unknown or already answered prompt');
  await other.run.decline();
  expect(other.phase()).toBe('processed');
});

test('a request that was answered before it became known does not appear', () => {
  const prompt = ask();
  promptState().forget(prompt.id);
  // The store must remember the id after `forget`; otherwise an event that arrives late would
  // bring a settled prompt back.
  promptState().applyEvent('created', prompt);
  expect(promptState().prompts).toEqual([]);
});

test.each([
  ['it is back', () => announceMachineReturns(new Set(['m1']), [])],
  [
    'it turns out to be this computer',
    () => promptState().setRouting({ listTarget: 'local', localMachineId: 'm1', hasLocalIpc: true }),
  ],
])('a machine that could not be checked is checked again when %s', async (_, becomeReachable) => {
  // The `vault` sink makes `open()` ask for a preflight. Without it the card would be `ready` from
  // the start and never become `unavailable`.
  const prompt = ask({ sink: 'vault' });
  machine['secret-prompt-preflight'] = new Error('Target machine is offline: m1');
  const card = open(prompt);
  await vi.waitFor(() => expect(card.phase()).toBe('unavailable'));
  // The parameters are echoed because the preflight answer has to match the prompt it was asked
  // for. There is no `success` field, so `unwrap` passes the object on as it is.
  machine['secret-prompt-preflight'] = (params: object) => ({ ...params, state: 'ready' });
  becomeReachable();
  await vi.waitFor(() => expect(card.phase()).toBe('ready'));
});

test('a value whose answer was lost counts as submitted once the machine says that it has one', async () => {
  const card = open(ask());
  // A timeout leaves open whether the value arrived, so the run notes that the machine may have
  // it. The phase stays `ready` and the value stays, which allows the second submit.
  machine['secret-prompt-submit'] = new Error('RPC call timed out: secret-prompt-submit');
  await card.type('1234');
  expect(card.error()).toContain('Send it again');
  // The same refusal would end in `processed` after a clear refusal. Here the earlier send was
  // unconfirmed, so the request counts as answered by this card.
  machine['secret-prompt-begin'] = refuse('unknown or already answered prompt');
  await card.run.submit();
  expect(card.phase()).toBe('submitted');
});

// The columns are the case, the status of the card, the answer to the submit and the expected
// phase. Rows two and three share the status `answered`: a refusal proves that this value was not
// taken, while a lost connection leaves it possible.
test.each([
  ['the agent took it back', 'withdrawn', refuse('card is not pending'), 'processed'],
  ['another device answered it', 'answered', refuse('card is not pending'), 'processed'],
  ['it was answered by this very value', 'answered', new Error('socket has been disconnected'), 'submitted'],
])('a request that is settled while the value is on its way: %s', async (_case, status, answer, phase) => {
  const prompt = ask({ durableRequest: true });
  const { id, machineId: sourceMachineId, sessionId } = prompt;
  const place = { promptId: id, machineId: sourceMachineId, sessionId };
  machine['secret-prompt-preflight'] = { success: true, data: { ...place, state: 'ready' } };
  const card = open(prompt);
  await vi.waitFor(() => expect(card.phase()).toBe('ready'));
  machine['secret-prompt-submit'] = answer;
  // `settledStatusOf` accepts a card only if its id, machine and session all match the prompt, so
  // the three are copied from it.
  machine['card-get'] = { id, sourceMachineId, sessionId, status };
  await card.type('1234');
  expect(card.phase()).toBe(phase);
});

test('a value replaces another one of the vault only when the user agrees, who is not asked about the very same one', async () => {
  // The vault already has an entry under the prompt's name, which is what makes the run ask before
  // it sends.
  const stored = vi
    .spyOn(apiSocket, 'machineRPC')
    .mockResolvedValue({ success: true, data: { ids: ['gate'] } });
  // The first question is answered with no, later ones with yes.
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValueOnce(false).mockResolvedValue(true);
  // Registered here so that the spies are removed even when an expectation below fails.
  onTestFinished(() => void [stored, confirm].map((spy) => spy.mockRestore()));
  machine['secret-prompt-preflight'] = (params: object) => ({ ...params, state: 'ready' });
  const prompt = ask({ sink: 'vault', name: 'gate' });
  const card = open(prompt);
  await vi.waitFor(() => expect(card.phase()).toBe('ready'));
  await card.type('1234');
  // The question comes before the handshake: after a no, not even a key is requested, and the
  // typed value stays for another try.
  expect(sentTo('secret-prompt-begin')).toEqual([]);
  expect(card.run.state.getState()).toMatchObject({ value: '1234', busy: false, error: null });

  machine['secret-prompt-submit'] = new Error('socket has been disconnected');
  await card.run.submit();
  expect(card.error()).toContain('Send it again');
  const { id, machineId: sourceMachineId, sessionId } = prompt;
  // With an unconfirmed send behind it and the card now settled, the third submit skips the
  // question, as the stored value may be its own. Three submits thus lead to two questions.
  machine['card-get'] = { id, sourceMachineId, sessionId, status: 'answered' };
  machine['secret-prompt-begin'] = refuse('unknown or already answered prompt');
  await card.run.submit();
  expect([card.phase(), confirm.mock.calls.length]).toEqual(['submitted', 2]);
});

test('a vault is created first, and nothing can be typed until the machine is ready', async () => {
  const prompt = ask({ sink: 'vault' });
  let state = 'uninitialized';
  machine['secret-prompt-preflight'] = (params: object) => ({ ...params, state, legacyVaultAvailable: true });
  const card = open(prompt);
  // The preflight is still under way, so the phase is `checking` and submit returns at once.
  await card.type('too early');
  await vi.waitFor(() => expect(card.phase()).toBe('uninitialized'));
  expect(sentTo('secret-prompt-begin')).toEqual([]);
  expect(card.run.state.getState()).toMatchObject({ legacyVaultAvailable: true });
  await card.run.openVault();
  expect(card.run.state.getState().vaultRequest).toMatchObject({ action: 'init', minLength: 8 });
  state = 'ready';
  // A quiet check keeps the old phase until the answer is there, hence the look at it before the
  // `await`.
  const checked = card.run.check({ isQuiet: true });
  expect(card.phase()).toBe('uninitialized');
  await checked;
  expect(card.phase()).toBe('ready');

  // An answer about another request shows why nothing can be typed.
  machine['secret-prompt-preflight'] = { promptId: 'other', state: 'ready' };
  await card.run.check();
  expect([card.phase(), card.error()]).toEqual(['unavailable', expect.stringContaining('another request')]);
});

test('a card that was closed ignores later answers', async () => {
  const card = open(ask());
  // Replaced by the real resolver once the submit call is made. Answering before that would do
  // nothing and leave the send hanging, so the test first waits for the call.
  let answer = (_answer: unknown) => {};
  machine['secret-prompt-submit'] = () => new Promise((resolve) => (answer = resolve));
  const sending = card.type('1234');
  await vi.waitFor(() => expect(sentTo('secret-prompt-submit')).toHaveLength(1));
  // Closing raises the step counter, so the send no longer counts as current. The refusal below
  // would otherwise set an error.
  card.close();
  answer(refuse());
  await sending;
  expect(card.run.state.getState()).toMatchObject({ phase: 'ready', value: '', error: null });
});

// Three ways to fail before anything is sealed: a refusal without text, one whose text matches
// `NEEDS_OWNER`, and a success that lacks the challenge and the key.
test.each([
  [refuse(), 'did not accept it'],
  [refuse('This requires authenticated target-host local owner IPC.'), 'cannot take secrets from a phone'],
  [{ success: true, data: {} }, 'gave no key'],
])('a failure in words for the user: %j', async (answer, words) => {
  const card = open(ask());
  machine['secret-prompt-begin'] = answer;
  await card.type('1234');
  expect(card.error()).toContain(words);
});

test('a refresh keeps known records, drops what has expired, and forgets notices of what is gone', async () => {
  noteTime('m1', Date.now());
  const prompt = ask();
  // Kept to compare by identity: a refresh that finds nothing new must leave the very same array
  // in place.
  const before = promptState().prompts;
  secretAttentionStore.getState().markAnnounced([`m1:${prompt.id}`, 'm1:gone']);
  // Of the three rows the first is already known, the second had its deadline long ago, and the
  // third is no record at all. The bad ones are dropped without spoiling the rest of the list.
  machine['secret-prompt-list'] = {
    success: true,
    data: { prompts: [prompt, { ...prompt, id: 'x', deadlineAt: 1 }, 3] },
  };
  await refreshSecretPrompts();
  expect(promptState().prompts).toBe(before);
  expect([...secretAttentionStore.getState().announced]).toEqual([`m1:${prompt.id}`]);

  // A machine without this method is no fault and leaves the log empty, whereas the timeout below
  // is logged once. Neither removes the known prompt.
  machine['secret-prompt-list'] = new Error('RPC method not available');
  await refreshSecretPrompts();
  expect(log.getCount()).toBe(0);
  machine['secret-prompt-list'] = new Error('RPC call timed out: secret-prompt-list');
  await refreshSecretPrompts();
  expect(log.getLogs()).toEqual([expect.stringContaining('[secret-prompt] list failed: RPC call timed out')]);
  expect(promptState().prompts).toBe(before);
});

test('the list of a machine that is no longer the chosen one changes nothing', async () => {
  let answer = (_answer: unknown) => {};
  machine['secret-prompt-list'] = () => new Promise((resolve) => (answer = resolve));
  const refreshing = refreshSecretPrompts();
  await vi.waitFor(() => expect(rpcCall).toHaveBeenCalled());
  // The refresh compares the chosen target with the one from its start and drops the rows when
  // they differ.
  promptState().setRouting({ listTarget: { machineId: 'm2' }, localMachineId: null, hasLocalIpc: false });
  answer({ prompts: [{ id: 'p', label: 'Key' }] });
  await refreshing;
  expect(promptState().prompts).toEqual([]);
});

test('a secret that another machine waits for is listed too, and stays when the chosen one is asked again', async () => {
  storage.getState().applyMachines([machineRow('m1'), machineRow('m2'), machineRow('off', false)]);
  promptState().setRouting({ listTarget: { machineId: 'm1' }, localMachineId: null, hasLocalIpc: false });
  // A notice goes once its machine was listed without the prompt: `m1:gone` is dropped, while
  // `m2:theirs` stays because the second machine still reports it.
  secretAttentionStore.getState().markAnnounced(['m2:theirs', 'm1:gone']);
  vi.mocked(rpcCall).mockImplementation(async (_method, _params, target) => {
    if (target === 'local') throw new Error('not local');
    const id = target?.machineId === 'm1' ? 'ours' : 'theirs';
    return { prompts: [{ id, machineId: target?.machineId, label: 'Key', createdAt: 1, deadlineAt: 9e15 }] };
  });
  await refreshSecretPrompts();
  const listed = promptState().prompts;
  expect(listed.map(({ id }) => id).sort()).toEqual(['ours', 'theirs']);
  expect([...secretAttentionStore.getState().announced]).toEqual(['m2:theirs']);
  await refreshSecretPrompts();
  expect(promptState().prompts).toBe(listed);
  // Two refreshes ask two machines each, so `off` was not asked at all.
  expect(sentTo('secret-prompt-list')).toHaveLength(4);
});

test('which prompts wait on a machine stays open while its list is lost', async () => {
  storage.getState().applyMachines([machineRow('m1'), machineRow('m2')]);
  promptState().setRouting({ listTarget: { machineId: 'm1' }, localMachineId: null, hasLocalIpc: false });
  // The answers are used up in the order of the calls: the first machine reports an empty list,
  // the second loses its connection. Such a loss returns before `noteListed`, since prompts may
  // still wait there.
  vi.mocked(rpcCall)
    .mockResolvedValueOnce({ prompts: [] })
    .mockRejectedValueOnce(new Error('socket has been disconnected'));
  await refreshSecretPrompts();
  expect([...promptState().listedMachines]).toEqual(['m1']);
});

test('however many cards change during a refresh, one more follows', async () => {
  const answers: ((answer: unknown) => void)[] = [];
  // Each call leaves its resolver here, so the length counts the requests and the test decides
  // when one ends.
  machine['secret-prompt-list'] = () => new Promise((resolve) => answers.push(resolve));
  secretListRefresh.invalidate();
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  for (const _card of [1, 2, 3]) secretListRefresh.invalidate();
  // An object without `prompts` counts as an empty list.
  answers[0]?.({});
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]?.({});
  await secretListRefresh.awaitQueue();
  expect(answers).toHaveLength(2);
});

test('a declined request offers no field any more', async () => {
  const card = open(ask());
  // This refusal doesn't say that the request is gone, so the phase stays `ready` and declining
  // can be tried again.
  machine['secret-prompt-cancel'] = refuse('busy');
  await card.run.decline();
  expect([card.phase(), card.error()]).toEqual(['ready', 'busy']);
  machine['secret-prompt-cancel'] = { success: true };
  await card.run.decline();
  expect(card.phase()).toBe('processed');
});

test('declining without words sends none', async () => {
  await cancelSecretPrompt(ask(), '');
  // An empty reply is falsy, so the key itself is left out instead of being sent with an empty
  // text.
  expect(Object.keys(sentTo('secret-prompt-cancel')[0]?.[1] ?? {})).toEqual([
    'promptId',
    'machineId',
    'sessionId',
  ]);
  expect(promptState().prompts).toEqual([]);
});

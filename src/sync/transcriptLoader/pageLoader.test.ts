/*
 * Drives page loads of session `a` against a fake machine whose answers can be held back, so that
 * loads overlap and end in an order that the test chooses. The loads write to the real store, and
 * the tests compare its record of the transcript, or the span of messages shown, before and after.
 * Where requests compete, `settled` lets each one reach the machine before the next step, since
 * the order in which they wait decides which one is answered.
 */
import { describe, expect, test, vi } from 'vitest';
import { trackEvent } from '@/track/tracking';
import { apiSocket } from '../apiSocket';
import { MachineOfflineError } from '../socket/machineOffline';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { peekMessageJump, requestMessageJump } from '../transcript/jumps/messageJump';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { type OpenLoading, openLoading, WINDOWS } from './loading.fixture';

vi.mock('@/track/tracking', () => ({ trackEvent: vi.fn() }));

const RELOAD = { force: true, silent: true, preserveViewport: true };

/** A long transcript is open, and from now on the machine answers when the test says so. */
async function openLong(capabilities: string[] = []) {
  const opened = openLoading({ capabilities: [...capabilities, 'session-message-anchor.v1'], rows: 2000 });
  await opened.loading.loadVisibleSessionMessages('a');
  // Held only now, because the load above needs its answer to finish.
  opened.hold();
  return opened;
}

describe('older messages', () => {
  const reload = ({ loading }: OpenLoading) => void loading.loadVisibleSessionMessages('a', RELOAD);
  // This load is made to fail, and nothing awaits it, so its rejection is caught here.
  const jump = ({ loading }: OpenLoading) => void loading.loadMessagesAround('a', 'a-5').catch(() => {});

  test.each([
    ['fail to load', null],
    ['lose to a reload that fails', reload],
    ['lose to a jump that fails', jump],
  ])('that %s can be requested again', async (_, interfere) => {
    const opened = await openLong();
    const { loading, machine, shown, fail, span } = opened;
    const [first] = span();
    // A failed older page is reported through this callback and not as the transcript's
    // `relayError`, which stands for the newest messages.
    const onFailure = vi.fn();
    const older = loading.loadOlderMessages('a', { onFailure });
    await settled();
    expect(shown().isLoadingOlder).toBe(true);
    // Refused at once, without a request, because `isLoadingOlder` is set.
    expect(await loading.loadOlderMessages('a')).toBe(false);
    interfere?.(opened);
    await settled();
    // Fails the competing load's requests as well, including those sent only after an earlier
    // failure.
    while (machine.requests.waiting.length > 0) await fail();
    expect(await older).toBe(false);
    // An older load that lost its session must still reset its own flag. If it left that to the
    // load that took over, and that one failed, older messages could never be requested again.
    expect(shown()).toMatchObject({ isLoadingOlder: false, hasOlderMessages: true, hasNewerMessages: false });
    // The newest messages are there, unless their own load has failed.
    if (!interfere) expect([shown().relayError, onFailure.mock.calls.length]).toEqual([null, 1]);

    machine.answersAtOnce = true;
    expect(await loading.loadOlderMessages('a')).toBe(true);
    expect(span()[0]).toBeLessThan(first);
  });

  test('that come after the newest page was requested are dropped, and none can be requested meanwhile', async () => {
    const { loading, answer, shown, span } = await openLong(WINDOWS);
    const opened = span();
    const older = loading.loadOlderMessages('a');
    await settled();
    const latest = loading.loadLatestMessages('a');
    // `loadLatestMessages` has already set `isLoadingOlder` back to false, so it is `beginOlder`
    // that refuses here.
    expect(await loading.loadOlderMessages('a')).toBe(false);
    await settled();
    // This answers the older request, which was sent first. Its load no longer owns the session,
    // so the page is dropped before it is written.
    await answer();
    expect(await older).toBe(false);
    expect(span()).toEqual(opened);
    await answer();
    expect(await latest).toBe(true);
    expect(span()).toEqual(opened);
    expect(shown()).toMatchObject({ isLoadingOlder: false, isSyncing: false, windowDirection: 'latest' });
  });

  test('do not change what the agent is doing now', async () => {
    const { loading, say, work } = openLoading();
    work('started', { type: 'task_started', id: 'turn' });
    work('idea', { type: 'prompt-suggestion', suggestions: ['An old idea'] });
    // These messages push both events out of the newest page, so that they arrive with the older
    // one.
    for (let number = 0; number < 60; number++) say(`m${number}`);
    await loading.loadVisibleSessionMessages('a');
    await loading.loadOlderMessages('a');
    const { sessions, sessionMessages } = storage.getState();
    // The older page does record the turn in the transcript. Only the session's live state,
    // checked below, has to stay untouched by old events.
    expect(sessionMessages.get('a')?.taskLifecycle.get('turn')?.state).toBe('running');
    expect(sessions.get('a')).toMatchObject({ thinking: false, promptSuggestions: undefined });
  });
});

describe('the newest page', () => {
  test('leaves the window as it is when it fails, and says why', async () => {
    const { loading, machine, answer, shown } = await openLong();
    machine.answersAtOnce = true;
    // Puts the window in the middle of the transcript, with newer messages missing, so that a
    // failed load has a place to lose.
    await loading.loadMessagesAround('a', 'a-700');
    machine.answersAtOnce = false;
    const before = shown();
    requestMessageJump('a', 'a-700');
    const latest = loading.loadLatestMessages('a');
    // The jump is cancelled before the first await, while the request has yet to be answered.
    // Otherwise it could still pull the screen back to its message.
    expect(peekMessageJump('a')).toBeNull();
    await settled();
    // The error text counts as a timeout, which gives `request_timeout` below instead of
    // `load_failed`.
    await answer({ success: false, error: 'RPC request timed out after 30 s' });
    expect(await latest).toBe(false);
    expect(shown()).toMatchObject({
      messages: before.messages,
      hasNewerMessages: true,
      windowDirection: 'older',
      relayError: 'request_timeout',
      isSyncing: false,
    });
    const props = { phase: 'latest', socketStatus: 'disconnected', owned: true };
    expect(trackEvent).toHaveBeenLastCalledWith(expect.objectContaining({ ok: false, props }));
  });

  test.each([
    ['in turn', false],
    ['the other way round', true],
  ])('is the one that was requested last, when the answers come %s', async (_, isReversed) => {
    const { loading, machine, answer, span } = await openLong(WINDOWS);
    const opened = span();
    const jump = loading.loadMessagesAround('a', 'a-700');
    await settled();
    const latest = loading.loadLatestMessages('a');
    await settled();
    // The newest page is now answered first, and the jump's late answer must not replace it. In
    // the other case the jump's answer comes first and is dropped, because a newer request owns
    // the session already.
    if (isReversed) machine.requests.waiting.reverse();
    await answer();
    await answer();
    expect([await jump, await latest]).toEqual([false, true]);
    expect(span()).toEqual(opened);
  });

  test('shows what asks for permission, and the end of calls that ran beside each other', async () => {
    const { loading, say, work, shown } = openLoading({ capabilities: [] });
    const call = (id: string) => work(id, { type: 'tool-call', id, callId: id, name: 'Bash', input: {} });
    const end = (id: string) =>
      work(`${id} end`, { type: 'tool-result', id: `${id} end`, callId: id, output: '' });
    call('slow');
    // These 49 messages and the call `asks` fill the newest page. The result of `slow` makes no
    // row of its own, and its call is left for the older page.
    for (let number = 0; number < 49; number++) say(`m${number}`);
    end('slow');
    call('asks');
    // The request is stored under the id of the call, which is how the call gets its pending
    // permission.
    const agentState = {
      requests: { asks: { tool: 'Bash', arguments: {}, createdAt: 1 } },
      completedRequests: {},
    };
    storage.getState().applySessions([sessionRow({ agentState, agentStateVersion: 1 })]);
    await loading.loadVisibleSessionMessages('a');
    expect(shown().messages.at(-1)).toMatchObject({ tool: { permission: { status: 'pending' } } });
    expect(shown().messages[0]?.realID).toBe('m0');
    await loading.loadOlderMessages('a');
    // The result came with the newest page, before its call was loaded. It must be kept until
    // then, or the call would seem to run forever.
    expect(shown().messages[0]).toMatchObject({ realID: 'slow', tool: { state: 'completed' } });
  });

  test('does not wait for the artifacts, and keeps those that the transcript brings meanwhile', async () => {
    const { loading, hold, machine, answer, say, shown } = openLoading({
      capabilities: [...WINDOWS, 'session-artifacts-v1'],
    });
    const artifact = (id: string) => ({ id, sessionId: 'a', canonicalPath: `/${id}`, updatedAtMs: 1 });
    say('hello');
    hold();
    const load = loading.loadVisibleSessionMessages('a');
    await settled();
    // Both requests wait together, the page first, because `loadPage` starts gathering before it
    // refreshes the artifacts.
    expect(machine.requests.waiting.map(({ args: [method] }) => method)).toEqual([
      'get-session-messages',
      'list-session-artifacts',
    ]);
    await answer();
    // Resolves although the list of artifacts is still unanswered.
    await load;
    expect(shown().messages).toHaveLength(1);
    // Arrives between the request for the list and its answer, which doesn't contain it. Replacing
    // the stored artifacts with the answer would lose it.
    storage.getState().applySessionArtifacts('a', [artifact('new')]);
    await answer({ artifacts: [artifact('listed')] });
    expect(
      storage
        .getState()
        .sessionArtifacts.get('a')
        ?.map(({ id }) => id),
    ).toEqual(['listed', 'new']);
  });

  test('reports a failure, and not an empty list, for the artifacts of a machine that has been away since the start', async () => {
    const { loading } = openLoading();
    // With no capabilities known, the machine can't be taken for one that has no artifacts.
    storage.setState({ daemonInfoByMachine: new Map() });
    vi.mocked(apiSocket.machineRPC).mockRejectedValue(new MachineOfflineError('m', null));
    await expect(loading.refreshSessionArtifacts('a')).rejects.toThrow(MachineOfflineError);
  });
});

test('a page is written twice: its messages with their older end, and its epoch', async () => {
  const { loading, shown, say } = openLoading();
  for (let number = 0; number < 60; number++) say(`m${number}`);
  storage.getState().updateMessagesPagination('a', {});
  const records = [shown()];
  const stop = storage.subscribe(() => {
    // The store also notifies about other changes, so a record is kept only when the transcript's
    // own object is a new one.
    if (shown() !== records.at(-1)) records.push(shown());
  });
  await loading.loadSessionMessages('a', { visibleBubbleTarget: 50 });
  stop();
  // The first record is the state before the load and is left out. Of 60 messages the newest 50
  // are shown, from `m10` on. Its sequence number is 11, since `m0` has 1, and the next older page
  // begins before it.
  expect(
    records.slice(1).map((record) => [record.messages.length, record.nextBeforeSeq, record.ledgerEpoch]),
  ).toEqual([
    [50, 11, null],
    [50, 11, 1],
  ]);
});

test('a reload does not lead the way back through what is shown already', async () => {
  const { loading, span } = openLoading({ capabilities: ['transcript-view-sync.v2'], rows: 2000 });
  await loading.loadVisibleSessionMessages('a');
  await loading.loadOlderMessages('a');
  const [first] = span();
  // The newest page ends nearer than the window, which has an older page by now. The window must
  // keep its own older end.
  await loading.loadVisibleSessionMessages('a', RELOAD);
  expect(span()[0]).toBe(first);
  // Had the reload moved the older end forward, this would fetch messages that are shown already
  // and the span would not grow.
  await loading.loadOlderMessages('a');
  expect(span()[0]).toBeLessThan(first);
});

test('a reload that the user did not request does not replace what they have gone back to', async () => {
  const { loading, machine, span, shown, say } = await openLong();
  machine.answersAtOnce = true;
  await loading.loadMessagesAround('a', 'a-695');
  const before = span();
  // Gives the reload something new to bring, so that an unchanged window isn't just the result of
  // an unchanged transcript.
  say('news');
  await loading.loadVisibleSessionMessages('a', RELOAD);
  expect(span()).toEqual(before);
  // The new message stays out of the window, and this flag still tells the screen that there is
  // more to load.
  expect(shown().hasNewerMessages).toBe(true);
});

// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { NotificationResponse } from '@/platform/notifications';

const authedFetch = vi.hoisted(() => vi.fn());
vi.mock('@/sync/api/authedFetch', () => ({ authedFetch }));
vi.mock('@/sync/server/serverConfig', () => ({ getServerUrl: () => 'https://one.example' }));

const DATA = { type: 'wobba-reply', wobbaId: 'a/b', sessionId: 's', machineId: 'm' };
const response = (notificationId: string, change: Partial<NotificationResponse> = {}) => ({
  notificationId,
  actionId: 'reply',
  userText: ' Yes ',
  data: DATA,
  ...change,
});
const answers = (status: number) => authedFetch.mockResolvedValue(new Response(null, { status }));
const sentBodies = () => authedFetch.mock.calls.map(([, { body }]) => JSON.parse(body));

/** The device's storage outlives the app. */
async function startApp() {
  vi.resetModules();
  const sender = await import('./wobbaReplySender');
  const { loadUnsentTexts } = await import('@/sync/settings/persistence');
  return { ...sender, failed: () => loadUnsentTexts().filter(({ reply }) => !reply) };
}

// The first load also compiles the modules.
beforeAll(startApp, 60_000);
beforeEach(() => {
  localStorage.clear();
  authedFetch.mockReset();
});

test('an answer is sent once, however often the system reports it, and so is the next one', async () => {
  answers(200);
  for (const userText of ['Yes', 'No']) {
    for (const _start of [1, 2]) {
      const { handleReplyResponse, sendKeptReplies } = await startApp();
      handleReplyResponse(response('1', { userText }));
      handleReplyResponse(response('1', { userText }));
      await sendKeptReplies();
    }
  }
  expect(authedFetch.mock.calls[0]?.[0]).toBe('https://one.example/v1/companion/wobbas/a%2Fb/messages');
  const clientMessageId = expect.stringMatching(/^ntf-[\da-z]+-[\da-z]{1,8}$/);
  expect(sentBodies()).toEqual([
    { text: 'Yes', clientMessageId, source: 'text', machineId: 'm' },
    { text: 'No', clientMessageId, source: 'text', machineId: 'm' },
  ]);
});

test('an answer that the server did not get is sent again under its id when the app next runs', async () => {
  authedFetch.mockReturnValue(new Promise(() => {}));
  (await startApp()).handleReplyResponse(response('1'));
  await vi.waitFor(() => expect(authedFetch).toHaveBeenCalledOnce());

  const { sendKeptReplies, failed } = await startApp();
  answers(503);
  await sendKeptReplies();
  expect(failed()).toEqual([]);
  answers(200);
  await sendKeptReplies();
  await sendKeptReplies();
  const [first, ...later] = sentBodies();
  expect(later).toEqual([first, first]);
});

test('an answer that the server refuses counts as a failed message', async () => {
  const { handleReplyResponse, sendKeptReplies, failed } = await startApp();
  answers(404);
  handleReplyResponse(response('1'));
  await sendKeptReplies();
  expect(failed()).toMatchObject([{ text: 'Yes' }]);
  expect(authedFetch).toHaveBeenCalledOnce();
});

test('a sign-out takes back the answers that still wait, and does not find one again that is refused later', async () => {
  const { handleReplyResponse, sendKeptReplies, failed } = await startApp();
  let refuse = (_answer: Response) => {};
  authedFetch.mockReturnValue(
    new Promise((resolve) => {
      refuse = resolve;
    }),
  );
  handleReplyResponse(response('1'));
  handleReplyResponse(response('2'));
  await vi.waitFor(() => expect(authedFetch).toHaveBeenCalledOnce());
  (await import('@/sync/settings/persistence')).clearPersistence();
  refuse(new Response(null, { status: 404 }));
  await sendKeptReplies();
  expect(authedFetch).toHaveBeenCalledOnce();
  expect(failed()).toEqual([]);
});

test('other responses send nothing', async () => {
  const { handleReplyResponse, sendKeptReplies } = await startApp();
  handleReplyResponse(response('2', { actionId: 'open' }));
  handleReplyResponse(response('2', { userText: ' ' }));
  handleReplyResponse(response('2', { data: { ...DATA, type: 'call' } }));
  await sendKeptReplies();
  expect(authedFetch).not.toHaveBeenCalled();
});

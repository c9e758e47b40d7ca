import { beforeEach, expect, test, vi } from 'vitest';
import type { NotificationResponse } from '@/platform/notifications';
import { handleReplyResponse } from './wobbaReplySender';

const { authedFetch, forgetLastNotificationResponse } = vi.hoisted(() => ({
  authedFetch: vi.fn(async (_url: string, _request: { body: string }) => new Response()),
  forgetLastNotificationResponse: vi.fn(),
}));
vi.mock('@/sync/api/authedFetch', () => ({ authedFetch }));
vi.mock('@/sync/server/serverConfig', () => ({ getServerUrl: () => 'https://one.example' }));
vi.mock('@/platform/notifications', () => ({ forgetLastNotificationResponse }));

const DATA = { type: 'wobba-reply', wobbaId: 'a/b', sessionId: 's', machineId: 'm' };
const reply = (notificationId: string, change: Partial<NotificationResponse> = {}) =>
  handleReplyResponse({ notificationId, actionId: 'reply', userText: ' Yes ', data: DATA, ...change });

beforeEach(() => vi.clearAllMocks());

test('an answer is sent once, however often the system reports it, and so is the next one', () => {
  reply('1');
  reply('1');
  expect(authedFetch).toHaveBeenCalledOnce();
  const [url, { body }] = authedFetch.mock.lastCall ?? expect.fail();
  expect(url).toBe('https://one.example/v1/companion/wobbas/a%2Fb/messages');
  expect(JSON.parse(body)).toEqual({
    text: 'Yes',
    clientMessageId: expect.stringMatching(/^ntf-[\da-z]+-[\da-z]{1,8}$/),
    source: 'text',
    machineId: 'm',
  });
  // Otherwise the system would report it again after a reload of the JavaScript bundle.
  expect(forgetLastNotificationResponse).toHaveBeenCalled();
  reply('1', { userText: 'No' });
  expect(authedFetch).toHaveBeenCalledTimes(2);
});

test('other responses send nothing, and stay for those who handle them', () => {
  reply('2', { actionId: 'open' });
  reply('2', { userText: ' ' });
  reply('2', { data: { ...DATA, type: 'call' } });
  expect(authedFetch).not.toHaveBeenCalled();
  expect(forgetLastNotificationResponse).not.toHaveBeenCalled();
});

import { beforeEach, expect, test, vi } from 'vitest';
import { attachmentFromPath } from '@/sync/attachments/composerAttachments';
import { composed } from '@/sync/outbox/outbox.fixture';
import { SHARE_UNTRUSTED_MARKER } from '@/sync/share/shareMessage';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { buildOutboxSendPayload } from '@/sync/submissions/sendPayload';
import { userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ownWords, withOwnWords } from '../message/ownWords';
import { createResend } from './resendMessage';

const { Modal, sync, messageDispatch, machineRewindSession, resolveAttachmentUri, isCefPaneRoute } =
  vi.hoisted(() => ({
    messageDispatch: { queue: vi.fn() },
    Modal: { confirm: vi.fn(), alert: vi.fn() },
    sync: {
      sendMessage: vi.fn(),
      addLocalSubmission: vi.fn(),
      forgetSubmission: vi.fn(),
      invalidatePendingQueue: vi.fn(),
      markOptimisticUserMessageFailed: vi.fn(),
      onSessionVisible: vi.fn(),
      loadLatestMessages: vi.fn(),
    },
    machineRewindSession: vi.fn(),
    resolveAttachmentUri: vi.fn(),
    isCefPaneRoute: vi.fn(),
  }));
vi.mock('@/modal', () => ({ Modal }));
vi.mock('@/sync/sync', () => ({ sync }));
vi.mock('@/sync/outbox/messageDispatch', () => ({ messageDispatch }));
vi.mock('@/sync/ops/sessionLists', () => ({ machineRewindSession }));
vi.mock('@/components/media/imageSources', () => ({ resolveAttachmentUri }));
vi.mock('@/platform/paneBridge', () => ({ isCefPaneRoute }));

const WITH_PHOTOS: UserTextMessage = {
  ...userText('m1#0'),
  images: [
    { object_id: 'o1', message_id: 'm1' },
    { media_type: 'image/gif', data: 'R0lG' },
  ],
  attachments: [{ name: 'plan.pdf', kind: 'file' }],
  meta: { replyTo: { excerpt: 'Which bed?' } },
};

const markPending = vi.fn();
const resend = createResend('a', markPending);

beforeEach(() => {
  vi.resetAllMocks();
  Modal.confirm.mockResolvedValue(true);
  sync.sendMessage.mockResolvedValue({ accepted: true });
  storage.getState().applySessions([sessionRow()]);
});

test('the message goes again with its pictures, files and quote', async () => {
  resolveAttachmentUri.mockResolvedValue('data:image/jpeg;base64,/9j/');
  expect(await resend(WITH_PHOTOS, ' edited ')).toBe('sent');
  expect(resolveAttachmentUri).toHaveBeenCalledWith('o1', 'm1', 'a', 'full');
  expect(machineRewindSession).toHaveBeenCalledWith('m', 'a', 'm1');
  expect(sync.sendMessage).toHaveBeenCalledWith(
    'a',
    'edited',
    undefined,
    [
      { media_type: 'image/jpeg', data: '/9j/' },
      { media_type: 'image/gif', data: 'R0lG' },
    ],
    { attachments: WITH_PHOTOS.attachments, replyTo: { excerpt: 'Which bed?' } },
  );
  expect(markPending.mock.calls).toEqual([['m1#0'], [null]]);
});

test('files and skills go along with the edited words, and the bubble shows the words', async () => {
  const skills = [{ id: 's', name: 'Haiku', description: 'Writes poems' }];
  const files = [attachmentFromPath({ id: 'f', path: '/up/0a1b2c3d-beans.txt' })];
  const sent = (words: string) => {
    const { text, displayText } = buildOutboxSendPayload(words, skills, false, null, files);
    return { text, displayText };
  };
  const message: UserTextMessage = { ...userText('m1'), ...sent('Read the beans') };
  expect(ownWords(message)).toBe('Read the beans');
  for (const words of ['Count the beans', 'Read the beans']) {
    await resend(message, words);
    const { text, displayText } = sent(words);
    expect(sync.sendMessage.mock.lastCall?.slice(1, 3)).toEqual([text, displayText]);
  }

  const file: UserTextMessage = { ...userText('m2'), text: '/up/0a1b2c3d-beans.txt', displayText: '' };
  expect(ownWords(file)).toBe('');
  await resend(file, 'Read it');
  expect(sync.sendMessage.mock.lastCall?.slice(1, 3)).toEqual([
    '/up/0a1b2c3d-beans.txt\n\nRead it',
    'Read it',
  ]);
});

test.each([
  ['what another app shared', `${SHARE_UNTRUSTED_MARKER}\n{"links":["https://a.example"]}`],
  ['the answer of a form', '```norvo-submit\n{"v":1,"data":{"pin":"1234"},"source":{"hidden":["pin"]}}\n```'],
])('%s goes along too', (_, after) => {
  const sent = { text: `See this\n\n${after}` };
  expect(ownWords(sent)).toBe('See this');
  expect(withOwnWords(sent, 'Read this').text).toBe(`Read this\n\n${after}`);
});

test('a picture that cannot be read stops it before anything is deleted', async () => {
  resolveAttachmentUri.mockRejectedValue(new Error('timed out'));
  expect(await resend(WITH_PHOTOS, '')).toBe('failed');
  expect(machineRewindSession).not.toHaveBeenCalled();
  expect(Modal.alert).toHaveBeenCalledWith('Could not resend', 'timed out');
});

test.each([
  ['fails', () => sync.sendMessage.mockRejectedValue(new Error('offline'))],
  ['is accepted by no machine', () => sync.sendMessage.mockResolvedValue({ accepted: false })],
])(
  'when the sending %s after the rewind, the new bubble has the words, and no other place',
  async (_how, arrange) => {
    arrange();
    expect(await resend(userText('m1'), 'edited')).toBe('failed');
    expect(Modal.alert).toHaveBeenCalledOnce();
    expect(sync.loadLatestMessages).toHaveBeenCalledOnce();
    expect(sync.forgetSubmission).toHaveBeenCalledExactlyOnceWith('a', 'm1');
    expect(storage.getState().sessions.get('a')?.draft ?? null).toBeNull();
  },
);

test("in a pane's page, a message that is not accepted counts as sent: the main window sends it", async () => {
  isCefPaneRoute.mockReturnValue(true);
  sync.sendMessage.mockResolvedValue({ accepted: false });
  expect(await resend(userText('m1'), 'again')).toBe('sent');
});

test('a message that never arrived goes again whole, with no question and no rewind, and edited it is a new one', async () => {
  const goal = { ...composed('m1', 'again'), goalMode: true, goalBudget: 5 };
  storage.setState({ sessionSubmissions: new Map([['a', [{ id: 'm1', state: 'failed', payload: goal }]]]) });
  const failed: UserTextMessage = { ...userText('m1'), text: 'again', meta: { deliveryState: 'failed' } };
  expect(await resend(failed, 'again')).toBe('sent');
  expect(messageDispatch.queue).toHaveBeenCalledExactlyOnceWith('a', goal);
  expect(sync.forgetSubmission).not.toHaveBeenCalled();

  expect(await resend(failed, 'again, with more')).toBe('sent');
  const edited = { ...goal, id: expect.not.stringMatching('m1'), text: 'again, with more' };
  expect(messageDispatch.queue).toHaveBeenLastCalledWith('a', edited);
  expect(sync.forgetSubmission).toHaveBeenCalledExactlyOnceWith('a', 'm1');
  expect([Modal.confirm.mock.calls, machineRewindSession.mock.calls]).toEqual([[], []]);

  messageDispatch.queue.mockRejectedValueOnce(new Error('PERMANENT_VALIDATION: Too long'));
  expect(await resend(failed, 'again')).toBe('failed');
  expect(Modal.alert.mock.lastCall?.[1]).toBe('Too long');
});

test('a rewind that fails sends nothing, and may have deleted the message: its words stay', async () => {
  // The answer to the first call was lost, and the call repeated.
  machineRewindSession.mockRejectedValue(new Error('message not found'));
  expect(await resend(userText('m1'), 'again')).toBe('failed');
  expect(sync.addLocalSubmission.mock.lastCall).toMatchObject(['a', { id: 'm1', text: 'again' }, 'sending']);
  expect(sync.markOptimisticUserMessageFailed).toHaveBeenCalledExactlyOnceWith('a', 'm1');
  expect(sync.invalidatePendingQueue).toHaveBeenCalledExactlyOnceWith('a');
  expect([sync.forgetSubmission.mock.calls, sync.sendMessage.mock.calls]).toEqual([[], []]);
});

test('a declined resend, and a second one beside the first, delete nothing', async () => {
  Modal.confirm.mockResolvedValueOnce(false);
  const both = [resend(userText('m1'), 'one'), resend(userText('m2'), 'two')];
  expect(await Promise.all(both)).toEqual(['declined', 'declined']);
  expect(machineRewindSession).not.toHaveBeenCalled();
});

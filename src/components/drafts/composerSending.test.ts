import { beforeEach, expect, test, vi } from 'vitest';
import { attachmentFromPath } from '@/sync/attachments/composerAttachments';
import type { MessageDispatch } from '@/sync/outbox/messageDispatch';
import { shareMessage } from '@/sync/share/shareMessage';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { ComposerContent } from '@/sync/submissions/composerContent';
import { composeOutboxMessage, type OutboxMessage } from '@/sync/submissions/outboxMessage';
import { manualClock } from '@/utils/manualClock.fixture';
import { createComposerHolder } from './composerHolder';
import { createComposerSending } from './composerSending';

const image = (id: string) => ({ id, uri: id, media_type: 'image/png', data: '' });
const skill = (id: string) => ({ id, name: id, description: '' });

const queued = (change: Partial<OutboxMessage>): OutboxMessage => ({
  ...composeOutboxMessage({
    id: 'q',
    text: 'queued',
    images: [],
    skills: [],
    goalMode: false,
    goalBudget: null,
  }),
  ...change,
});

function setUp() {
  const holder = createComposerHolder('a', manualClock());
  const dispatch = {
    queue: vi.fn(async (_sessionId: string, _message: OutboxMessage) => true),
    resume: async () => true,
    steer: vi.fn(async (_sessionId: string, _message: OutboxMessage) => true),
    withdraw: vi.fn<MessageDispatch['withdraw']>(async () => null),
  };
  const answers: ((isAnswer: boolean | Error) => void)[] = [];
  let isQuoting = false;
  const reported: string[] = [];
  const sending = createComposerSending(holder, {
    dispatch,
    releaseBlockers: () => {
      if (!isQuoting) return null;
      isQuoting = false;
      return new Promise((resolve, reject) => {
        answers.push((answer) => (answer instanceof Error ? reject(answer) : resolve(answer)));
      });
    },
    queuedMessages: () => [queued({ id: 'one' }), queued({ id: 'two' })],
    onSent: () => reported.push('sent'),
    reportRejected: (reason) => reported.push(reason),
    reportNotWithdrawn: (refusal) => reported.push(refusal),
  });
  const quote = () => {
    isQuoting = true;
  };
  const sentTexts = () => dispatch.queue.mock.calls.map(([, { text }]) => text);
  return {
    ...holder,
    ...sending,
    dispatch,
    reported,
    quote,
    answer: (is: boolean | Error) => answers.shift()?.(is),
    sentTexts,
  };
}

beforeEach(() => {
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
});

test('sending clears the composer and its draft at once, and a second press sends nothing', async () => {
  const { type, send, content, sentTexts, reported } = setUp();
  type('hello');
  const first = send();
  const second = send();
  expect(content().text).toBe('');
  expect(storage.getState().sessions.get('a')?.draft).toBeNull();
  await Promise.all([first, second]);
  expect(sentTexts()).toEqual(['hello']);
  expect(reported).toEqual(['sent']);
});

test.each<[string, boolean | Error, string[], string]>([
  ['an answer', true, [], 'And next'],
  ['no answer', false, ['no, the other'], 'And next'],
  ['an answer that got lost', new Error('offline'), [], 'no, the other And next'],
])(
  'a text that turns out to be %s is sent only once, and what is typed meanwhile stays',
  async (_name, outcome, sent, left) => {
    const { type, send, steerSend, content, quote, answer, sentTexts, reported } = setUp();
    quote();
    type('no, the other');
    const first = send();
    expect(content()).toMatchObject({ text: 'no, the other', isSending: true });
    await Promise.all([send(), steerSend()]);
    type('no, the other And next');
    answer(outcome);
    await first;
    expect(content()).toMatchObject({ text: left, isSending: false });
    expect(sentTexts()).toEqual(sent);
    expect(reported).toEqual(outcome instanceof Error ? [] : ['sent']);
  },
);

test('only text can be an answer', async () => {
  const { type, addImage, send, quote, dispatch } = setUp();
  quote();
  type('like this');
  addImage(image('i'));
  await send();
  expect(dispatch.queue.mock.calls[0]?.[1]).toMatchObject({ text: 'like this', images: [image('i')] });
});

test('a composer with nothing but a reply target or goal mode sends nothing', async () => {
  const { replyTo, setGoalMode, send, content, dispatch } = setUp();
  replyTo({ excerpt: 'what?' });
  setGoalMode(true);
  await send();
  expect(dispatch.queue).not.toHaveBeenCalled();
  expect(content()).toMatchObject({ replyTo: { excerpt: 'what?' }, goalMode: true });
});

test('a queued message that is edited goes before the current content of the composer', async () => {
  const { type, addImage, addSkill, replyTo, editQueued, content, dispatch } = setUp();
  const images = Array.from({ length: 19 }, (_, at) => image(`${at}`));
  const message = queued({ images, skills: [skill('s')], goalMode: true, goalBudget: 5 });
  let free = (_message: OutboxMessage) => {};
  dispatch.withdraw.mockReturnValue(
    new Promise((resolve) => {
      free = resolve;
    }),
  );
  const edited = editQueued('q');
  type('half a mess');
  for (const id of ['x', 'y']) addImage(image(id));
  for (const id of ['s', 't']) addSkill(skill(id));
  replyTo({ excerpt: 'what?' });
  free(message);
  await edited;
  const expected: Partial<ComposerContent> = {
    text: 'queued\n\nhalf a mess',
    images: [...images, image('x')],
    skills: [skill('s'), skill('t')],
    replyTo: { excerpt: 'what?' },
    goalMode: true,
    goalBudget: 5,
  };
  expect(content()).toMatchObject(expected);
  expect(storage.getState().sessions.get('a')?.draft).toBe('queued\n\nhalf a mess');
});

test('of an edited share the composer has what the user wrote, and beside it what was shared, which goes along again', async () => {
  const { editQueued, send, content, dispatch } = setUp();
  const shared = 'Worth a look https://garden.example/beans';
  const files = [{ name: 'plan.pdf', size: 1, uri: 'file:///plan.pdf', mime: '' }];
  const text = shareMessage({ id: 'q', text: shared, subject: 'Beans', files, prompt: 'When do I sow?' });
  const plan = attachmentFromPath({ id: 'f', path: '/up/plan.pdf' });
  dispatch.withdraw.mockResolvedValue(queued({ text, attachments: [plan] }));
  await editQueued('q');
  expect(content().text).toBe('When do I sow?');
  expect(content().attachments.map(({ name }) => name)).toEqual(['plan.pdf', 'Beans']);
  await send();
  expect(dispatch.queue.mock.lastCall?.[1]).toMatchObject({ text, attachments: [{ path: '/up/plan.pdf' }] });
});

test('steering sends the content of the composer, or else the queued messages one after another', async () => {
  const { type, steerSend, dispatch, reported } = setUp();
  dispatch.withdraw.mockImplementation(async (_session, id) =>
    id === 'one' ? 'unanswered' : queued({ id }),
  );
  type('now');
  await steerSend();
  await steerSend();
  expect(dispatch.steer.mock.calls.map(([, { text }]) => text)).toEqual(['now', 'queued']);
  expect(dispatch.withdraw.mock.calls.map(([, id]) => id)).toEqual(['one', 'two']);
  expect(reported).toEqual(['sent', 'unanswered', 'sent']);
});

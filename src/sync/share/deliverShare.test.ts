/*
 * Runs `deliverShare` with fake services and callbacks, and checks what is queued and how far the
 * draft got. `setUp` builds both sets of fakes, and its `steps` array records each phase persisted
 * and the final removal, in order. A test can replace single services or request fields to make
 * one stage fail. The session store is real, because the delivery looks the target conversation up
 * there.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { MachineOfflineError } from '../socket/machineOffline';
import { storage } from '../store/storage';
import { type DeliverShareRequest, type DeliveryServices, deliverShare } from './deliverShare';
import type { ShareDraft } from './shareDraft';

const TARGET = { machineId: 'm', wobbaId: 'w', sessionId: 's' };
/**
 * The mimes are empty, so type and kind must come from the names. The size has to equal the one
 * that the fake `openFile` reports, or the upload stops.
 */
const DRAFT: ShareDraft = {
  id: '0a1b2c3d-0000-4000-8000-00000000000f',
  text: '',
  files: ['a.pdf', 'b.png'].map((name) => ({ name, size: 3, uri: `file:///${name}`, mime: '' })),
};

function setUp(changes: Partial<DeliveryServices> = {}, request: Partial<DeliverShareRequest> = {}) {
  const steps: string[] = [];
  const services = {
    openWobba: vi.fn(async () => ({ mainThreadId: 's' })),
    openFile: vi.fn(async () => ({ size: 3, base64: async () => 'YWJj' })),
    upload: vi.fn(async (_machine, { name }) => ({ objectId: name, path: `/up/${name}`, size: 3 })),
    // Null means that there is nothing to wait for, so the deadline is skipped.
    untilReached: () => null,
    refreshSessions: vi.fn(async () => {}),
    queue: vi.fn(async () => true),
    ...changes,
  } satisfies DeliveryServices;
  const send = (draft: ShareDraft = DRAFT) =>
    deliverShare(
      {
        draft,
        owner: 'ann',
        machineId: 'm',
        wobbaId: 'w',
        knownWobba: () => true,
        checkOwner: () => {},
        persist: async ({ phase }) => void steps.push(`${phase}`),
        remove: async () => void steps.push('removed'),
        ...request,
      },
      services,
    );
  return { services, steps, send };
}

// Before queueing, the delivery requires session 's' to belong to the target's machine 'm'.
beforeEach(() => {
  storage.getState().applySessions([
    // @ts-expect-error a session with nothing but its place
    { id: 's', metadata: { machineId: 'm', path: '/' } },
  ]);
});

test('a share becomes one message under its own id, with its files on the machine', async () => {
  const { services, steps, send } = setUp();
  expect(await send()).toEqual(TARGET);
  expect(steps).toEqual(['sending', 'sent', 'removed']);
  expect(services.queue).toHaveBeenCalledExactlyOnceWith(
    's',
    expect.objectContaining({
      id: DRAFT.id,
      text: expect.stringContaining('{"images":["b.png"],"files":["a.pdf"]}'),
      attachments: [
        expect.objectContaining({
          name: 'a.pdf',
          kind: 'file',
          transfer: { state: 'done', remotePath: '/up/a.pdf' },
        }),
        expect.objectContaining({ name: 'b.png', kind: 'image', mime: 'image/png' }),
      ],
    }),
    expect.any(Function),
  );
});

test('a second attempt goes to the first one’s conversation; a share that was sent is only removed', async () => {
  // The request names another persona, but the draft's stored target wins and no conversation is
  // opened.
  const { services, steps, send } = setUp({}, { wobbaId: 'other' });
  expect(await send({ ...DRAFT, target: TARGET, phase: 'sending' })).toEqual(TARGET);
  expect(services.openWobba).not.toHaveBeenCalled();
  // Empties the array in place, since the callbacks push to this same one.
  steps.length = 0;
  expect(await send({ ...DRAFT, target: TARGET, phase: 'sent' })).toEqual(TARGET);
  expect(steps).toEqual(['removed']);
  // The one call is from the first send; the second added none.
  expect(services.queue).toHaveBeenCalledTimes(1);
});

// The last column holds the phases persisted before the failure. Without a target nothing is
// saved, so the first two rows leave none. The other rows fail after 'sending' was stored: the
// copy has 4 bytes where the draft says 3, and session 's' is on machine 'm', not 'n'.
test.each<[string, Partial<DeliveryServices>, Partial<DeliverShareRequest>, string, string[]]>([
  ['an unknown persona', {}, { knownWobba: () => false }, '请选择 Wobba', []],
  ['no conversation yet', { openWobba: async () => ({ mainThreadId: '' }) }, {}, 'Wobba 对话尚未准备好', []],
  [
    'a copy that changed',
    { openFile: async () => ({ size: 4, base64: async () => '' }) },
    {},
    '「a.pdf」',
    ['sending'],
  ],
  ['a conversation of another machine', {}, { machineId: 'n' }, '目标对话未同步，请重试', ['sending']],
])('%s stops the send', async (_name, services, request, reason, left) => {
  const { steps, send, services: used } = setUp(services, request);
  await expect(send()).rejects.toThrow(reason);
  expect(steps).toEqual(left);
  expect(used.queue).not.toHaveBeenCalled();
});

test('a send ends when the computer stays away, and can be tried again', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { services, steps, send } = setUp({ untilReached: () => new Promise(() => {}) });
  // The expectation is attached before the clock moves, so that the rejection already has a
  // handler when it comes.
  const failed = expect(send()).rejects.toThrow(MachineOfflineError);
  // Matches the delivery's limit of 10 seconds for a machine that is away.
  await vi.advanceTimersByTimeAsync(10_000);
  await failed;
  expect(services.queue).not.toHaveBeenCalled();
  expect(steps).toEqual(['sending']);
});

test('once another account is signed in nothing more is written', async () => {
  let isSame = true;
  const checkOwner = () => {
    if (!isSame) throw new Error('账号已改变');
  };
  const upload = vi.fn(async (_machine: string, { name }: { name: string }) => {
    // The account changes during the first upload. The check right after it throws, so the second
    // file is never uploaded, and the draft stays at 'sending'.
    isSame = false;
    return { objectId: name, path: name, size: 3 };
  });
  const { services, steps, send } = setUp({ upload }, { checkOwner });
  await expect(send()).rejects.toThrow('账号已改变');
  expect(upload).toHaveBeenCalledTimes(1);
  expect(services.queue).not.toHaveBeenCalled();
  expect(steps).toEqual(['sending']);
});

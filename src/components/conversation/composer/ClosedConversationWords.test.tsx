// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { composerOf } from '@/components/drafts/composerStore';
import { Modal } from '@/modal';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { deletedHere } from '@/sync/ops/deletedHere';
import { machineRow, ROOT, XENA } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { composeOutboxMessage } from '@/sync/submissions/outboxMessage';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';
import { drawHook } from '@/utils/drawHook.fixture';
import { ClosedConversationWords } from './ClosedConversationWords';

const alert = vi.spyOn(Modal, 'alert');
beforeEach(() => void alert.mockReset().mockReturnValue());

const plain = { images: [], skills: [], goalMode: false, goalBudget: null };

test('a message that was sent to a removed machine comes back with what stood in the field', () => {
  const { applyMachines, applySessions, applySubmissions } = storage.getState();
  applyMachines([machineRow('m'), machineRow('other')], true);
  applySessions([
    sessionRow(),
    sessionRow({ id: 'b', metadata: { path: '/work', host: 'desk', machineId: 'other' } }),
  ]);
  drawHook(ClosedConversationWords);
  for (const id of ['a', 'b']) {
    const payload = composeOutboxMessage({ id, text: `sent in ${id}`, ...plain });
    applySubmissions(id, [{ id, state: 'sending', payload }]);
  }
  addLiveSubscriber('a');
  composerOf('a').type('typed');

  act(() => applyMachines([machineRow('other')], true));
  removeLiveSubscriber('a');
  expect(alert.mock.calls.map(([, text]) => text)).toEqual([
    'Its conversations are closed. You wrote:\n\nsent in a\n\ntyped',
  ]);
});

test('what stood in a conversation that another device deletes comes back, but nothing of others', () => {
  const { applySessions, updateSessionDraft } = storage.getState();
  applySessions(['c', 'd', 'left'].map((id) => sessionRow({ id })));
  updateSessionDraft('left', 'typed before another page');
  drawHook(ClosedConversationWords);
  for (const id of ['c', 'd']) {
    addLiveSubscriber(id);
    composerOf(id).type(`typed in ${id}`);
  }
  for (const sessionId of ['c', 'left']) act(() => publishAppEvent('norvo:session-deleted', { sessionId }));
  for (const id of ['c', 'd']) removeLiveSubscriber(id);
  expect(alert.mock.calls.map(([, text]) => text)).toEqual([
    'You wrote:\n\ntyped in c',
    'You wrote:\n\ntyped before another page',
  ]);
});

test.each([
  ['another device', false, ['You wrote:\n\ndear Xena']],
  ['this window', true, []],
])(
  'what stood in the field of a persona that %s deletes comes back unless the user knows',
  (_, isHere, told) => {
    const conversation = XENA.mainThreadId ?? XENA.id;
    useWobbaStore.getState().setWobbas([ROOT, XENA]);
    drawHook(ClosedConversationWords);
    addLiveSubscriber(conversation);
    composerOf(conversation).type('dear Xena');
    if (isHere) deletedHere.add(XENA.id);
    act(() => useWobbaStore.getState().removeWobba(XENA.id));
    removeLiveSubscriber(conversation);
    deletedHere.delete(XENA.id);
    expect(alert.mock.calls.map(([, text]) => text)).toEqual(told);
  },
);

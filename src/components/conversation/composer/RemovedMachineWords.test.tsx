// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { composerOf } from '@/components/drafts/composerStore';
import { Modal } from '@/modal';
import { machineRow } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { composeOutboxMessage } from '@/sync/submissions/outboxMessage';
import { addLiveSubscriber, removeLiveSubscriber } from '@/sync/transcript/loadRules/liveSubscription';
import { drawHook } from '@/utils/drawHook.fixture';
import { RemovedMachineWords } from './RemovedMachineWords';

const plain = { images: [], skills: [], goalMode: false, goalBudget: null };

test('a message that was sent to a removed machine comes back with what stood in the field', () => {
  const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
  const { applyMachines, applySessions, applySubmissions } = storage.getState();
  applyMachines([machineRow('m'), machineRow('other')], true);
  applySessions([
    sessionRow(),
    sessionRow({ id: 'b', metadata: { path: '/work', host: 'desk', machineId: 'other' } }),
  ]);
  drawHook(RemovedMachineWords);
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

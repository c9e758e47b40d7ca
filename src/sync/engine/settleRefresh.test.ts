import { expect, test, vi } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { watchSettledSessions } from './settleRefresh';

test('an open transcript is read again when its turn ends and when a reply has come, and no other', () => {
  const reload = vi.fn();
  const end = watchSettledSessions(reload);
  const { applySessions, applySessionActivity, applySessionUnread } = storage.getState();
  applySessions(['open', 'closed'].map((id) => sessionRow({ id, thinking: true, thinkingAt: 1 })));
  addLiveSubscriber('open');
  const reloadsAfter = (change: (id: string) => void) => {
    reload.mockClear();
    for (const id of ['closed', 'open']) change(id);
    return reload.mock.calls.flat();
  };

  expect(reloadsAfter((id) => applySessionActivity(id, { kind: 'compressing', at: 2 }))).toEqual([]);
  expect(reloadsAfter((id) => applySessionActivity(id, { kind: 'turn-end', at: 3 }))).toEqual(['open']);
  expect(reloadsAfter((id) => applySessionUnread(id, true, 't1'))).toEqual(['open']);
  expect(reloadsAfter((id) => applySessionUnread(id, true, 't2'))).toEqual(['open']);
  expect(reloadsAfter((id) => applySessionUnread(id, false, 't3'))).toEqual([]);
  removeLiveSubscriber('open');
  end();
});

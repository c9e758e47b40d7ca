// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { ROOT, XENA } from '@/sync/personas/personas.fixture';
import { bindWobbaMachine, useWobbaStore } from '@/sync/personas/wobbaStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { isCandidateMounted, useConnectorMountCandidates } from './mountCandidates';

test("a source is offered the personas of its own machine, never another one's", () => {
  vi.spyOn(apiSocket, 'machineRPC').mockReturnValue(new Promise(() => {}));
  bindWobbaMachine('a');
  useWobbaStore.getState().setWobbas([ROOT, { ...ROOT, id: 'threadless', mainThreadId: '' }, XENA]);
  const ofB = drawHook(() => useConnectorMountCandidates('b'));
  const ofA = drawHook(() => useConnectorMountCandidates('a'));
  expect(ofB.now()).toEqual([]);
  expect(ofA.now().map(({ sessionId }) => sessionId)).toEqual(['root-main', 'xena-main']);
  expect(ofA.now().filter((candidate) => isCandidateMounted(candidate, 'xena-old'))).toHaveLength(1);

  act(() => bindWobbaMachine('b'));
  expect(ofA.now()).toEqual([]);
});

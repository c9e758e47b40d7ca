// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import type { RpcTarget } from '@/rpc/client';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMachineStorage } from './useMachineStorage';

const calls = manualCalls<[string, object, RpcTarget], unknown>();
vi.mock('@/rpc/client', () => ({
  rpcCall: (method: string, params: object, target: RpcTarget) => calls.call(method, params, target),
}));
const modal = vi.hoisted(() => ({ confirm: vi.fn(async () => true), alert: vi.fn() }));
vi.mock('@/modal', () => ({ Modal: modal }));
vi.mock('@/modal/modalManager', () => ({ Modal: modal }));

const plan = (planId: string) => ({
  planId,
  planIssuedAtMs: 7,
  cleanableBytes: 2048,
  categories: 'unreadable',
});
const requests = () => calls.calls.map(({ args: [method, , target] }) => [method, target]);

test('a plan is shown and executed only for the machine that made it', async () => {
  const open = (target: RpcTarget | null) => () => useMachineStorage(target);
  const page = drawHook(open({ machineId: 'remote' }));
  page.draw(open('local'));
  await calls.answer(1, plan('of local'));
  await calls.answer(0, plan('of remote'));
  expect(page.now().cleanup.data).toMatchObject({ planId: 'of local', categories: [] });

  const { clean, cleanup } = page.now();
  await act(async () => void (cleanup.data && clean(cleanup.data)));
  expect(requests()).toEqual([
    ['disk-cleanup-preview', { machineId: 'remote' }],
    ['disk-cleanup-preview', 'local'],
    ['legacy-data-preview', 'local'],
    ['disk-cleanup-run', 'local'],
  ]);
  expect(calls.calls[3]?.args[1]).toEqual({ planId: 'of local', planIssuedAtMs: 7, confirm: true });

  // The machine refuses an outdated plan, and the page loads a new one.
  await calls.fail(3, new Error('too old'));
  expect(modal.alert).toHaveBeenCalledWith('Cleanup failed', 'too old');
  await calls.answer(5, plan('newer'));
  expect(page.now()).toMatchObject({ busy: false, cleanup: { data: { planId: 'newer' } } });
});

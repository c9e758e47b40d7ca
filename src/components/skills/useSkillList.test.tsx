// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { drawHook } from '@/utils/drawHook.fixture';
import { useSkillList } from './useSkillList';

const ask = vi.spyOn(apiSocket, 'machineRPC');
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
const SKILLS = [
  { id: 'haiku', source: 'user' },
  { id: 'lend', source: 'plugin', pluginId: 'neighbours' },
  { id: 'files', source: 'builtin', essential: true },
];

/** The machine's answers, by operation. */
let answers: Record<string, unknown>;
/** Each test has its own machine, since the lists of machines are cached. */
let machineId = '';
beforeEach(({ task }) => {
  machineId = task.name;
  alert.mockClear();
  answers = { 'list-skills': { success: true, skills: SKILLS } };
  ask.mockReset().mockImplementation(async (_machine, method) => answers[method]);
});

const drawList = async () => {
  const hook = drawHook(() => useSkillList(machineId));
  await act(() => vi.waitFor(() => expect(hook.now().loading).toBe(false)));
  const skill = (id: string) => hook.now().skills.find((other) => other.id === id) ?? expect.fail(`no ${id}`);
  return { hook, skill };
};

test.each([
  ['haiku', 'set-skill-enabled', 'Could not turn off the skill'],
  ['lend', 'set-host-plugin-enabled', 'Plugin Update Failed'],
])('a switch of %s that the machine refuses goes back, and says why', async (id, method, title) => {
  answers[method] = { success: false, error: 'busy' };
  const { hook, skill } = await drawList();
  act(() => hook.now().toggle(skill(id), false));
  expect(skill(id).enabled).toBe(false);
  await act(() => vi.waitFor(() => expect(alert).toHaveBeenCalledWith(title, 'busy')));
  await act(() => vi.waitFor(() => expect(hook.now().loading).toBe(false)));
  expect(skill(id).enabled).toBe(true);
});

test('a switch shows in all views, from one call', async () => {
  answers['set-skill-enabled'] = { success: true };
  const views = [await drawList(), await drawList()];
  ask.mockClear();
  answers['list-skills'] = { success: true, skills: [{ id: 'haiku', source: 'user', enabled: false }] };
  act(() => views[0]?.hook.now().toggle(views[0].skill('haiku'), false));
  const shown = () => views.map(({ skill }) => skill('haiku').enabled);
  await act(() => vi.waitFor(() => expect(shown()).toEqual([false, false])));
  expect(ask.mock.calls.map(([, method]) => method)).toEqual(['set-skill-enabled', 'list-skills']);
});

test('of quick presses on a switch, the last one counts', async () => {
  const { hook, skill } = await drawList();
  const { call, calls, answer } = manualCalls<unknown[], unknown>();
  ask.mockImplementation((...args) =>
    args[1] === 'set-skill-enabled' ? call(...args) : new Promise(() => {}),
  );
  for (const enabled of [false, true, false]) act(() => hook.now().toggle(skill('haiku'), enabled));
  for (const press of [0, 1, 2]) {
    await act(() => vi.waitFor(() => expect(calls).toHaveLength(press + 1)));
    await answer(press, { success: true });
  }
  expect(calls.map(({ args }) => args[2])).toMatchObject([
    { enabled: false },
    { enabled: true },
    { enabled: false },
  ]);
});

test('a list from before a press does not undo the switch', async () => {
  let accept = (_answer: unknown) => {};
  answers['set-skill-enabled'] = new Promise((resolve) => {
    accept = resolve;
  });
  const { hook, skill } = await drawList();
  act(() => hook.now().toggle(skill('haiku'), false));
  await act(() => hook.now().reload());
  expect(skill('haiku').enabled).toBe(false);
  answers['list-skills'] = new Promise(() => {});
  await act(async () => accept({ success: true }));
  expect(skill('haiku').enabled).toBe(false);
});

test('an essential skill stays on, and a failed delete says why', async () => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
  answers['delete-skill'] = { success: false, error: 'busy' };
  const { hook, skill } = await drawList();
  act(() => hook.now().toggle(skill('files'), false));
  expect(skill('files').enabled).toBe(true);
  expect(await hook.now().remove(skill('files'))).toBe(false);
  expect(confirm).not.toHaveBeenCalled();
  expect(await act(() => hook.now().remove(skill('haiku')))).toBe(false);
  // Another window may have deleted it, or the machine all the same.
  expect(ask.mock.calls.map(([, method]) => method)).toEqual(['list-skills', 'delete-skill', 'list-skills']);
  expect(alert).toHaveBeenCalledWith('Failed to delete skill', 'busy');
});

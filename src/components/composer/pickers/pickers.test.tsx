// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { AgentListModal } from './AgentListModal';
import { MCPSelectorModal } from './MCPSelectorModal';
import { SkillListModal } from './SkillListModal';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const root = createRoot(document.body.appendChild(document.createElement('div')));
const draw = (view: ReactNode) => act(() => root.render(view));
const press = (id: string) =>
  act(() => document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click());
const pressButton = (label: string) =>
  act(() =>
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent === label)?.click(),
  );
const text = () => document.body.textContent;
afterEach(() => draw(null));

test('skills are grouped by their source, and picking one closes the list', () => {
  const [onSelect, onClose] = [vi.fn(), vi.fn()];
  const skill = (id: string, source?: string) => ({ id, name: `${id}.`, source, enabled: true });
  const skills = [skill('one', 'builtin'), skill('two'), skill('three', 'user'), skill('four', 'workspace')];
  skills.push(skill('six', 'enterprise'), skill('seven', 'plugin'));
  const unknown = skill('five', 'marketplace');
  draw(<SkillListModal skills={[...skills, unknown]} onSelect={onSelect} onClose={onClose} />);
  expect(text()).toContain(
    'Workspacefour.Userthree.From pluginsseven.Skills of your organizationsix.Built-inone.two.OK',
  );
  press('picker-row-three');
  expect([onSelect.mock.calls, onClose.mock.calls.length]).toEqual([[[skills[2]]], 1]);
});

test('agents show how many tools they have', () => {
  const none = { excluded_tools: [], tools: [], skills: [] };
  const agent = (id: string, allowed_tools: string[]) => ({ ...none, id, name: `${id}.`, allowed_tools });
  draw(<AgentListModal agents={[agent('busy', ['a', 'b', 'c']), agent('idle', [])]} onClose={() => {}} />);
  expect(text()).toContain('Built-inbusy.3 toolsidle.OK');
});

test('the chosen servers are reported in their order, and only after a confirmation', () => {
  const [onChange, onClose] = [vi.fn(), vi.fn()];
  const servers = ['a', 'b'].map((id) => ({ id, name: id, enabled: true, toolNamePrefix: `${id}_` }));
  const dialog = (key: string) => (
    <MCPSelectorModal
      key={key}
      servers={servers}
      activeServerIds={['a_', 'b_']}
      onSelectionChange={onChange}
      onClose={onClose}
    />
  );
  draw(dialog('first'));
  press('mcp-server-a');
  press('mcp-server-a');
  pressButton('Cancel');
  expect([onChange.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 1]);
  pressButton('OK');
  expect(onChange).toHaveBeenLastCalledWith(['b_', 'a_'], ['a_', 'b_']);

  draw(dialog('second'));
  press('mcp-select-all');
  expect(text()).toContain('Select All');
  pressButton('OK');
  expect(onChange).toHaveBeenLastCalledWith([], ['a_', 'b_']);
});

// @vitest-environment happy-dom
import { router } from 'expo-router';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { testCard } from '@/attention/cards.fixture';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { buildTaskList } from '@/sync/tasks/taskList';
import { card, item, response } from '@/sync/tasks/workItems.fixture';
import { RequestsElsewhere } from './RequestsElsewhere';

vi.hoisted(() => Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true }));
vi.mock('expo-router', () => ({ router: { push: vi.fn() }, useIsFocused: () => true }));
vi.mock('@/hooks/useScreenActive', () => ({ useScreenActive: () => true }));

test('a card that waits in a finished task is listed, and one in an open task is not repeated', async () => {
  const { open } = buildTaskList(
    response({
      items: [
        item('over', { todoStatus: 'completed', cards: [card('in-finished')] }),
        item('at work', { cards: [card('in-open')] }),
      ],
    }),
  );
  useDecisionDockStore.setState({
    cards: ['in-finished', 'in-open'].map((id) =>
      testCard({ id, title: id, kind: 'confirm', wobbaId: 'main' }),
    ),
  });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => act(() => root.unmount()));
  await act(async () => root.render(<RequestsElsewhere mainThreadId="main" openTasks={open} />));
  const rows = document.querySelectorAll<HTMLElement>('button, [role=button]');
  expect([...rows].map(({ textContent }) => textContent)).toEqual(['in-finished']);
  await act(async () => rows[0]?.click());
  expect(router.push).toHaveBeenCalledWith('/interact?machine=m1&request=in-finished');
});

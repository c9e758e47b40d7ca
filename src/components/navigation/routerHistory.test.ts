// @vitest-environment happy-dom
import { createMemoryHistory } from 'expo-router/build/fork/createMemoryHistory';
import { expect, test, vi } from 'vitest';

test("after the user's Back, the router goes no further back than its own first page", () => {
  const state = { key: '', index: 0, routeNames: [], routes: [], type: '', stale: false as const };
  const history = createMemoryHistory();
  history.listen(() => {});
  history.replace({ path: '/', state });
  const first = window.history.state;
  history.push({ path: '/settings', state });

  window.history.replaceState(first, '');
  window.dispatchEvent(new PopStateEvent('popstate'));
  const go = vi.spyOn(window.history, 'go').mockImplementation(() => {});
  void history.go(-1);
  expect(go).not.toHaveBeenCalled();
});

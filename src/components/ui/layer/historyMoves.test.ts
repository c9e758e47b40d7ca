// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { onHistoryMove } from './historyMoves';

test("going back by the router is not reported as the user's action", () => {
  history.go(-1);
  const listener = vi.fn();
  const stop = onHistoryMove(listener);
  dispatchEvent(new Event('popstate'));
  expect(listener).not.toHaveBeenCalled();

  dispatchEvent(new Event('popstate'));
  stop();
  dispatchEvent(new Event('popstate'));
  expect(listener).toHaveBeenCalledOnce();
});

// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { onHistoryMove } from './historyMoves';

test("the router's own way back is not taken for the user's", () => {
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

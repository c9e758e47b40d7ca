// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import type { LoadState } from '@/loading/keyedLoader';
import { LoadedView } from './LoadedView';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const error = new Error('no');

test.each<[Partial<LoadState<string[]>>, string[]]>([
  [{}, []],
  [{ loading: true }, ['WAITING']],
  [{ data: [], loading: true }, ['WAITING']],
  [{ error }, ['FAILED']],
  [{ data: [], loadedOnce: true, error }, ['FAILED']],
  [{ data: [], loadedOnce: true, loading: true }, ['EMPTY']],
  [{ data: ['ROW'], loading: true }, ['ROW']],
  [{ data: ['ROW'], loadedOnce: true, error }, ['FAILED', 'ROW']],
])('%j shows %j', (state, shown) => {
  const page = document.createElement('div');
  const root = createRoot(page);
  const load = { data: undefined, error: null, loading: false, loadedOnce: false, reload: vi.fn(), ...state };
  act(() =>
    root.render(
      <LoadedView load={load} waitingText="WAITING" failureTitle="FAILED" empty="EMPTY">
        {(rows) => rows.join()}
      </LoadedView>,
    ),
  );
  expect(page.textContent?.match(/WAITING|FAILED|EMPTY|ROW/g) ?? []).toEqual(shown);
  act(() => root.unmount());
});

// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useStandaloneInteractionShell } from './useStandaloneInteractionShell';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

// In the second case `/` marks the user as gone, so coming back to `/interact` still gives false.
test.each([
  [
    ['/interact', '/interact/'],
    [true, true],
  ],
  [
    ['/interact', '/', '/interact'],
    [true, false, false],
  ],
  [
    ['/', '/interact'],
    [false, false],
  ],
])('on the way %j the request stands alone: %j', (paths, expected) => {
  // All paths render into one root: the hook's state has to survive from one path to the next.
  const root = createRoot(document.createElement('div'));
  let standsAlone: boolean | undefined;
  function Probe({ path }: { path: string }) {
    standsAlone = useStandaloneInteractionShell(path);
    return null;
  }
  const seen = paths.map((path) => {
    act(() => root.render(<Probe path={path} />));
    return standsAlone;
  });
  expect(seen).toEqual(expected);
});

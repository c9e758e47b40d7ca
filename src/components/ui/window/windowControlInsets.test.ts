import { expect, test, vi } from 'vitest';
import { useFramelessLayoutStore } from './framelessLayoutStore';
import { resolveWindowControlInsets } from './windowControlInsets';

const corner = { safeLeft: 20, safeRight: 0, cornerLeft: 12, cornerRight: 16, fillsScreen: false };

test.each([
  ['a macOS window without a docked sidebar', { isMac: true }, [104, 0]],
  ['there with the sidebar toggle', { isMac: true, sidebarToggleAtLeft: true }, [104, 0]],
  ['there behind a docked sidebar', { isMac: true, atWindowLeft: false, sidebarToggleAtLeft: true }, [52, 0]],
  ['there on the stack shell', { isMac: true, isStackShell: true }, [0, 0]],
  ['a Windows window', { isWindows: true }, [0, 138]],
  ['there beside a browser pane', { isWindows: true, atWindowRight: false, systemCorner: corner }, [0, 0]],
  ['rounded corners', { systemCorner: corner }, [0, 16]],
  [
    'rounded corners of a window that fills the screen',
    { systemCorner: { ...corner, fillsScreen: true } },
    [0, 0],
  ],
])('a bar keeps clear of the controls of %s', (_where, place, [paddingLeft, paddingRight]) => {
  const plain = {
    isStackShell: false,
    atWindowLeft: true,
    atWindowRight: true,
    isMac: false,
    isWindows: false,
    sidebarToggleAtLeft: false,
    systemCorner: null,
  };
  expect(resolveWindowControlInsets({ ...plain, ...place })).toEqual({ paddingLeft, paddingRight });
});

test('a write that changes nothing notifies nobody', () => {
  const notified = vi.fn();
  const stop = useFramelessLayoutStore.subscribe(notified);
  const { setSystemCorner, setContentEdges } = useFramelessLayoutStore.getState();
  setSystemCorner(corner);
  setSystemCorner({ ...corner });
  setContentEdges(false, true);
  expect(notified).toHaveBeenCalledOnce();
  setSystemCorner({ ...corner, cornerLeft: 13 });
  setContentEdges(true, true);
  expect(notified).toHaveBeenCalledTimes(3);
  stop();
});

/** A desktop host with the browsers of conversations, for tests of what works the native pane. */
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { desktopHost, stubWindowStorage } from './desktopHost.fixture';
import { disposeCefPaneRecovery } from './paneRecovery';
import { useCefBrowserPaneStore } from './paneStore';
import type { HostPaneTab } from './paneTabs';
import { hostTab } from './paneTabs.fixture';

const fresh = { storage: storage.getState(), panes: useCefBrowserPaneStore.getState() };

/**
 * The browsers belong to the conversations "a", "b" and "c" of this computer, and "far" of another. "a" is on screen.
 */
export function startPaneHost({ running = ['a', 'b', 'c'], open = [] as string[] } = {}) {
  stubWindowStorage();
  desktopHost.reset();
  disposeCefPaneRecovery();
  storage.setState({ ...fresh.storage, localMachineId: 'm' }, true);
  useCefBrowserPaneStore.setState({ ...fresh.panes, activeSessionId: 'a' }, true);
  const far = { path: '/work', host: 'far', machineId: 'far' };
  const here = ['a', 'b', 'c'].map((id) => sessionRow({ id }));
  storage.getState().applySessions([...here, sessionRow({ id: 'far', metadata: far })]);

  const host = {
    running: new Set(running),
    open: new Set(open),
    revision: 0,
    /** Who drives the browsers. */
    driver: 'user',
    /** Answers by command, in place of the usual ones. */
    refuse: new Map<string, unknown>(),
    /** The commands since the last call, without those that only place the pane. */
    take: () =>
      desktopHost
        .take()
        .map(([command]) => command.replace('browser_metal_pane_', ''))
        .filter((command) => command !== 'resize'),
  };
  const attachable = (id: unknown) =>
    host.running.has(String(id))
      ? { attachable: true, url: `https://${id}.example/` }
      : { attachable: false, reason: 'No browser target' };

  desktopHost.answer = (command, params) => {
    const name = command.replace('browser_metal_pane_', '');
    const { sessionId } = params;
    if (host.refuse.has(name)) {
      const answer = host.refuse.get(name);
      if (answer instanceof Error) throw answer;
      return answer;
    }
    switch (name) {
      case 'ensure_session':
        host.running.add(String(sessionId));
        return attachable(sessionId);
      case 'attach_session':
      case 'session_status':
        return attachable(sessionId);
      case 'activate_session':
        return { activeSessionId: sessionId };
      case 'set_session_pane_open':
        if (params.open) host.open.add(String(sessionId));
        else host.open.delete(String(sessionId));
        return { presentationRevision: ++host.revision };
      case 'world_state':
        return {
          sessions: ['a', 'b', 'c'].map((id) => ({
            sessionId: id,
            tabs: host.running.has(id) ? [drivenBy(host.driver, hostTab(id))] : [],
            activeTabId: id,
            paneOpen: host.open.has(id),
            presentationRevision: host.revision,
          })),
        };
    }
    return null;
  };
  return host;
}

function drivenBy(driver: string, tab: HostPaneTab): HostPaneTab {
  return tab.kind.type === 'web' ? { ...tab, kind: { ...tab.kind, driver } } : tab;
}

/** The conversations whose pane this window shows as open, the active one first. */
export function openPanes(): string[] {
  const { activeSessionId, open, bySessionId } = useCefBrowserPaneStore.getState();
  const others = [...bySessionId].filter(([id, pane]) => pane.open && id !== activeSessionId);
  return [...(open && activeSessionId ? [activeSessionId] : []), ...others.map(([id]) => id)];
}

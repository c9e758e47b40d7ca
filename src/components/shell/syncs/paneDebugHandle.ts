/** Lets a developer control the browser pane from the console of the desktop's window, as `__norvoPane`. */
import { useWindowLayoutStore } from '@/components/ui/layout/windowLayoutStore';
import { Modal } from '@/modal';
import { activateCefBrowserPaneSession } from '@/sync/browserPane/paneActivation';
import { relayoutCefBrowserPane } from '@/sync/browserPane/paneGeometry';
import { closeCefBrowserPane } from '@/sync/browserPane/paneOpening';
import { getCefBrowserPaneState, useCefBrowserPaneStore } from '@/sync/browserPane/paneStore';
import { toggleCefBrowserPane } from '@/sync/browserPane/paneToggle';

const NAME = '__norvoPane';
/**
 * The session that the commands use if the call names none.
 */
const SESSION = 'dev-cdp';

/**
 * The wrappers return what the pane's functions return, so the console shows it. `open(url)` is
 * the same as `toggle(true, url)`, both for the default session.
 */
const handle = {
  toggle: (open: boolean, url?: string, session = SESSION) => toggleCefBrowserPane(open, url, session),
  open: (url?: string, session = SESSION) => toggleCefBrowserPane(true, url, session),
  close: (session = SESSION) => closeCefBrowserPane(session),
  activate: (session = SESSION) => activateCefBrowserPaneSession(session),
  relayout: relayoutCefBrowserPane,
  state: getCefBrowserPaneState,
  store: useCefBrowserPaneStore,
  // Reads the store when called, so it gives the current layout and not the one from the time of
  // installation.
  layout: () => useWindowLayoutStore.getState().layout,
  modalAlert: (title = 'layout-sizing', message = 'probe') => Modal.alert(title, message),
};

/** Returns the function that removes it. */
export function installPaneDebugHandle(): () => void {
  // `Reflect.set` accepts a name that the type of `window` doesn't declare. There is one shared
  // handle, so after two installations, the first removal takes it away for both.
  Reflect.set(window, NAME, handle);
  return () => Reflect.deleteProperty(window, NAME);
}

/** Handles requests from the app's own pages in tabs of the browser pane, for what only the main window can do. */
import { z } from 'zod';
import { createCefPaneBridgeChannel } from '@/platform/paneBridge';
import { errorText } from '@/utils/errorText';
import { listOf } from '@/utils/lenient';
import { RecentMap } from '@/utils/RecentMap';
import { frontendLog } from '@/utils/tauri';
import { machineProbeSession } from '../ops/sessionLists';
import { readSessionRow } from '../ops/sessionRow';
import { storage } from '../store/storage';
import { sync } from '../sync';
import { isSamePanePage } from './panePages';
import { getCefBrowserPaneState } from './paneStore';
import { adoptCefBrowserPanePopup, closeCefBrowserPaneTab } from './paneTabActions';
import { confirmedTabs, type PaneTabRow } from './paneTabs';

/**
 * How many request ids are kept to recognise repeats; one that has dropped out would be taken as
 * new.
 */
const REMEMBERED_REQUESTS = 100;

/**
 * The request id marks one delivery and serves to drop repeats, while the local id belongs to the
 * message itself and is passed on with it.
 */
const SentSchema = z.object({
  requestId: z.string(),
  sessionId: z.string().min(1),
  text: z.string(),
  images: listOf(z.object({ media_type: z.string(), data: z.string() })),
  localId: z.string(),
  initialGoal: z.object({ objective: z.string(), tokenBudget: z.number().optional() }).optional(),
});
type SentMessage = z.output<typeof SentSchema>;

/**
 * The kind selects the payload's shape; a message of another kind or with a malformed payload is
 * dropped without a reply.
 */
const MessageSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('send-message'), payload: SentSchema }),
  z.object({ kind: z.literal('close-pane-tab'), payload: z.object({ url: z.string() }) }),
  z.object({
    kind: z.literal('engine-popup'),
    payload: z.object({ url: z.string(), openerTargetId: z.string() }),
  }),
]);
type PaneBridgeMessage = z.output<typeof MessageSchema>;

/** Returns the function that ends it. */
export function startPaneBridgeReceiver(): () => void {
  const channel = createCefPaneBridgeChannel();
  // The caller still gets a function to call at the end, which then has nothing to close.
  if (!channel) return () => {};
  const taken = new RecentMap<string, true>(REMEMBERED_REQUESTS);
  channel.onmessage = ({ data }: MessageEvent<unknown>) => {
    const message = MessageSchema.safeParse(data).data;
    if (!message) return;
    if (message.kind === 'send-message') {
      const { requestId } = message.payload;
      // A message delivered twice would otherwise be posted twice in the conversation.
      if (taken.get(requestId)) return;
      // Marked before the sending starts, so a repeat that arrives meanwhile is caught. The mark
      // also stays when the sending fails.
      taken.set(requestId, true);
    }
    // Requests don't wait for one another, and a failure goes to the log without stopping those
    // that follow.
    answer(message).catch((error) =>
      frontendLog(`[PaneBridge] ${message.kind} failed: ${errorText(error)}`, 'warn'),
    );
  };
  return () => channel.close();
}

async function answer({ kind, payload }: PaneBridgeMessage): Promise<void> {
  switch (kind) {
    case 'send-message':
      return submit(payload);
    case 'close-pane-tab': {
      // The request names a page and no tab, so the first confirmed tab that shows this page is
      // closed, in whichever conversation it is. Without a match nothing happens.
      const found = findTab(({ url }) => isSamePanePage(url, payload.url));
      if (found) await closeCefBrowserPaneTab(found.tabId, found.sessionId);
      return;
    }
    case 'engine-popup': {
      const opener = findTab(({ targetId }) => targetId === payload.openerTargetId);
      // An opener that isn't found doesn't stop the popup, which is then adopted without a
      // conversation. An empty address is ignored.
      if (payload.url) await adoptCefBrowserPanePopup(payload.url, opener?.sessionId);
    }
  }
}

async function submit({ sessionId, text, images, localId, initialGoal }: SentMessage): Promise<void> {
  // A conversation that can't be loaded throws here, so nothing is sent to one that the store
  // doesn't know.
  if (!storage.getState().sessions.has(sessionId)) await loadSession(sessionId);
  // The page shows the message under this id.
  await sync.sendMessage(sessionId, text, undefined, images, { localId, initialGoal });
}

/** The page may show a thread that the lists of this window leave out. */
async function loadSession(sessionId: string): Promise<void> {
  const { localMachineId, applySessions } = storage.getState();
  // Without a local machine id there is nobody to ask. That, a probe that finds nothing and an
  // unreadable row all end in the same error below.
  const result = localMachineId ? await machineProbeSession(localMachineId, sessionId) : null;
  const row = result?.kind === 'found' && readSessionRow(result.session, result.machineId);
  if (!row) throw new Error(`session ${sessionId} was not found`);
  // The row must be in the store before this resolves, since the sending follows at once.
  applySessions([row]);
}

/**
 * Searches the conversations in the order of the store's map and returns the first match. Tabs
 * that aren't confirmed are passed over.
 */
function findTab(isMeant: (tab: PaneTabRow) => boolean): { sessionId: string; tabId: string } | undefined {
  for (const [sessionId, { tabs }] of getCefBrowserPaneState().bySessionId) {
    const tab = confirmedTabs(tabs).find(isMeant);
    if (tab) return { sessionId, tabId: tab.tabId };
  }
}

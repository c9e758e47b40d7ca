/** A browser tab as a live picture: a tab in which an agent works, or one that the native pane can't draw. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { z } from 'zod';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { postPaneBridgeMessage } from '@/platform/paneBridge';
import { apiSocket } from '@/sync/apiSocket';
import { usePaneAuthorityRecovery } from '@/sync/browserPane/paneRecovery';
import type { ScreencastSelection } from '@/sync/browserPane/screencastSelection';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { PresentationFailure } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { asJsonObject } from '@/utils/json';
import { optionalText } from '@/utils/lenient';
import { refusalError } from '@/utils/rpcError';
import { type ScreencastViewer, startScreencastViewer } from './screencastViewer';

/**
 * Only the two failed kinds carry `error`, and the component tells failure from the rest by the
 * presence of that key. A new kind that isn't a failure must not have it.
 */
type Status =
  | { kind: 'connecting' | 'streaming' }
  /** "unavailable" means that there was never a picture, and "lost" that it has ended. */
  | { kind: 'unavailable' | 'lost'; error: unknown };

/**
 * The limit passed along when asking for this computer's host, so that a host that is down soon
 * leads to a message.
 */
const HOST_WAIT_MS = 1000;
const DEVELOPER_HANDLE = '__norvoMainScreencastViewer';

/**
 * An `available` that is missing or no boolean counts as false, so an odd reply ends as
 * "unavailable" and not as a parsing error.
 */
const EndpointSchema = z.object({
  available: z.boolean().catch(false),
  webSocketDebuggerUrl: optionalText,
  reason: optionalText,
});

/**
 * One effect asks for the address, starts the viewer and turns its callbacks into `status`.
 * Nothing here sets the status back to "connecting": `onRetry` has to mount a new instance, which
 * `PaneAreaView` does by changing the key.
 */
export function MainWebviewScreencastCanvas({
  sessionId,
  selection,
  onRetry,
}: {
  sessionId: string;
  selection: ScreencastSelection;
  /** Called to start the picture again, by the user or when the host answers again. */
  onRetry: () => void;
}) {
  // The effects depend on these single fields, so a new `selection` object with equal values
  // doesn't restart the viewer.
  const { tabId, targetId, profileId, readOnly, viewportOwned } = selection;
  const canvas = useRef<HTMLCanvasElement>(null);
  const [status, setStatus] = useState<Status>({ kind: 'connecting' });
  const isDeveloper = useLocalSetting('devModeEnabled');
  // State and not a ref, because the effects for the developer handle and the theme must run once
  // the viewer exists.
  const [viewer, setViewer] = useState<ScreencastViewer | null>(null);

  useEffect(() => {
    let isCurrent = true;
    let running: ScreencastViewer | undefined;
    const begin = async () => {
      const url = await viewerEndpoint({ sessionId, profileId, targetId });
      // The view may have gone, or its tab changed, during the wait. A viewer started now would
      // never be stopped, since the cleanup has already run.
      if (!isCurrent || !canvas.current) return;
      running = startScreencastViewer({
        url,
        canvas: canvas.current,
        readOnly,
        viewportOwned,
        // Returns the same object when the status is already "streaming", so that repeated calls
        // cause no new render.
        onStreaming: () =>
          setStatus((current) => (current.kind === 'streaming' ? current : { kind: 'streaming' })),
        onWindowOpen: (address) =>
          postPaneBridgeMessage('engine-popup', { url: address, openerTargetId: targetId, t: Date.now() }),
        onFailed: (error) => setStatus({ kind: 'lost', error }),
      });
      setViewer(running);
    };
    // Catches what goes wrong before a viewer runs, such as a host that doesn't answer or a
    // refusal. Errors that arrive after the cleanup are dropped.
    begin().catch((error) => isCurrent && setStatus({ kind: 'unavailable', error }));
    return () => {
      isCurrent = false;
      running?.stop();
      // Takes the stopped viewer away from the other effects, which also removes its developer
      // handle.
      setViewer(null);
    };
  }, [sessionId, profileId, targetId, readOnly, viewportOwned]);

  useEffect(() => {
    if (isDeveloper && viewer) return offerToDeveloper(viewer, { tabId, targetId, readOnly });
  }, [isDeveloper, viewer, tabId, targetId, readOnly]);

  const { dark } = useUnistyles().theme;
  // Separate from the effect that starts the viewer, so that a change of theme reaches the running
  // picture without a new connection.
  useEffect(() => viewer?.setDark(dark), [viewer, dark]);

  const hasFailed = 'error' in status;
  // Calls the latest `onRetry`. The parent passes a new function on each render, which would
  // otherwise renew the subscription below every time.
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    // The cause of the failure, such as a restart, may be over when the host answers again.
    if (hasFailed) return usePaneAuthorityRecovery.subscribe((now) => now.status === 'reconciled' && retry());
  }, [hasFailed]);

  const text = statusText(status);
  // The canvas stays mounted in every status, even when hidden, because the starting effect needs
  // it as soon as the address arrives.
  return (
    <View
      style={styles.view}
      {...{ dataSet: { tabId, targetId, inputTransport: 'cdp', readOnly: String(readOnly) } }}
      testID="browser-screencast"
    >
      <canvas
        ref={canvas}
        tabIndex={0}
        aria-label={t('tools.names.browser')}
        style={{
          width: '100%',
          height: '100%',
          outline: 'none',
          touchAction: 'none',
          // The last picture must not look like a page that still responds.
          visibility: hasFailed ? 'hidden' : 'visible',
        }}
      />
      {text !== '' && (
        // A press on the page counts while it connects, and what is typed next is for the page.
        <View style={[styles.status, !hasFailed && styles.untouchable]}>
          <Text style={styles.statusText}>{text}</Text>
          {hasFailed && (
            <Button
              label={t('common.retry')}
              variant="secondary"
              size="compact"
              onPress={onRetry}
              testID="browser-screencast-retry"
            />
          )}
        </View>
      )}
    </View>
  );
}

/**
 * The address at which the tab's page can be controlled. The browser of this window's conversations runs on this
 * computer.
 */
async function viewerEndpoint(tab: {
  sessionId: string;
  profileId: string;
  targetId: string;
}): Promise<string> {
  const machineId = (await getLocalHostInfo({ waitMs: HOST_WAIT_MS }))?.machineId;
  if (!machineId) throw new PresentationFailure('i18nOther.daemonUnavailable');
  const reply = asJsonObject(await apiSocket.machineRPC(machineId, 'browser-viewer-endpoint', tab));
  // Only an explicit `false` is a refusal. A reply without `success` goes on to the schema below.
  // The host's own error text is preferred to the general message.
  if (reply.success === false) {
    if (typeof reply.error === 'string' && reply.error) throw refusalError(reply.error);
    throw new PresentationFailure('i18nOther.browserEndpointFailed');
  }
  // Accepts the fields both inside `data` and at the top level: `{ data: { available: true } }`
  // and `{ available: true }` are read alike.
  const { available, webSocketDebuggerUrl, reason } = EndpointSchema.parse(asJsonObject(reply.data ?? reply));
  // Both are required. An `available` of true without an address still ends in the error below.
  if (available && webSocketDebuggerUrl) return webSocketDebuggerUrl;
  throw reason ? new Error(reason) : new PresentationFailure('i18nOther.browserUnavailable');
}

function statusText(status: Status): string {
  switch (status.kind) {
    case 'connecting':
      return t('i18nOther.browserConnecting');
    case 'streaming':
      return '';
    case 'lost':
      return t('i18nOther.browserConnectionFailed', { error: failureWords(status.error) });
    case 'unavailable':
      return t('i18nOther.browserViewFailed', { error: failureWords(status.error) });
  }
}

function offerToDeveloper(
  viewer: ScreencastViewer,
  tab: { tabId: string; targetId: string; readOnly: boolean },
): () => void {
  // The getters ask the viewer at each access, so the handle shows the present state and not the
  // one at the time it was made.
  const handle = {
    ...tab,
    get connected() {
      return viewer.connected;
    },
    get painting() {
      return viewer.painting;
    },
  };
  Reflect.set(window, DEVELOPER_HANDLE, handle);
  return () => {
    // Another view may have put its own handle there in the meantime. Only the handle set by this
    // call is removed.
    if (Reflect.get(window, DEVELOPER_HANDLE) === handle) Reflect.deleteProperty(window, DEVELOPER_HANDLE);
  };
}

/**
 * The status text lies over the whole view. With `box-none` only its children take presses, which
 * keeps the retry button usable. `untouchable` lets everything through to the canvas.
 */
const styles = StyleSheet.create((theme) => ({
  view: { flex: 1, overflow: 'hidden', backgroundColor: theme.colors.surface },
  status: {
    ...StyleSheet.absoluteFillObject,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[3],
    padding: ui.space[6],
    pointerEvents: 'box-none',
  },
  untouchable: { pointerEvents: 'none' },
  statusText: { ...ui.type.secondary, color: theme.colors.textSecondary, textAlign: 'center' },
}));

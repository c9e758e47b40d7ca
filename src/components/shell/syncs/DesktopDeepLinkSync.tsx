/** Opens the link that launched the desktop app, and those that the system sends later. */
import { router } from 'expo-router';
import { useEffect } from 'react';
import { openPluginActionLink } from '@/components/navigation/openPluginActionLink';
import { navigateSingular } from '@/components/navigation/runConversationNav';
import { selectMachineOfConversation } from '@/components/navigation/selectMachineOfConversation';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { hostCommand } from '@/platform/desktopHostCommands';
import { errorText } from '@/utils/errorText';
import { frontendLog, isTauri } from '@/utils/tauri';
import { firstDeepLinkAction } from './deepLinkAction';
import { listenToHostEvent } from './listenToHostEvent';

export function DesktopDeepLinkSync() {
  useEffect(() => {
    if (!isTauri()) return;
    const mounted = new AbortController();
    listenForLinks(mounted.signal).catch((error) =>
      frontendLog(`[DesktopDeepLinkSync] failed to listen for deep links: ${errorText(error)}`, 'warn'),
    );
    return () => mounted.abort();
  }, []);
  return null;
}

async function listenForLinks(signal: AbortSignal): Promise<void> {
  // Listens before asking for the launch link, so that a link arriving between the two steps isn't
  // lost.
  await listenToHostEvent('deep-link://new-url', follow, signal);
  if (signal.aborted) return;
  // If the host doesn't support this command, no link has launched it.
  const launchLinks = await hostCommand('plugin:deep-link|get_current').catch(() => null);
  // A null result needs no check of its own: `follow` finds no action in it and does nothing. The
  // signal is checked again because the component may have unmounted while the host answered.
  if (!signal.aborted) follow(launchLinks);
}

function follow(payload: unknown): void {
  const action = firstDeepLinkAction(payload);
  switch (action?.kind) {
    case 'conversation':
      // The hint is undefined if the link names no machine.
      selectMachineOfConversation(action.hints.machineId);
      openConversation(action.sessionId, action.hints);
      break;
    case 'route':
      navigateSingular(router, action.route);
      break;
    case 'plugin-action':
      openPluginActionLink(action.link, true).catch((error) =>
        frontendLog(`[deep-link] plugin action failed: ${errorText(error)}`, 'warn'),
      );
      break;
  }
}

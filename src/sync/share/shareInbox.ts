/** The share container in use: the phone's own, or one in memory with which the flow is tried where there is none. */
import { create } from 'zustand';
import { nativeShareInbox, type ShareInbox } from '@/platform/shareInbox';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

export type { ShareInbox };

const useInbox = create<{ inbox: ShareInbox | null }>(() => ({ inbox: nativeShareInbox() }));

export function shareInbox(): ShareInbox | null {
  return useInbox.getState().inbox;
}

export function useShareInbox(): ShareInbox | null {
  return useInbox(({ inbox }) => inbox);
}

export function replaceShareInbox(inbox: ShareInbox | null): void {
  useInbox.setState({ inbox });
}

/** Switches back to the app that shared, where the system can do that. Resolves with whether it did. */
export async function returnToSource(): Promise<boolean> {
  try {
    return (await shareInbox()?.returnToSource?.()) === true;
  } catch (error) {
    // The user stays here, which needs no message.
    frontendLog(`[share] no way back to the source app: ${errorText(error)}`, 'warn');
    return false;
  }
}

/** A build may hold the module and yet have no container behind it. */
export function isShareContainerMissing(error: unknown): boolean {
  const code = typeof error === 'object' && error !== null && 'code' in error ? error.code : '';
  return `${errorText(error)} ${code}`.includes('分享容器未配置');
}

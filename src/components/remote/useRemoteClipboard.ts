/** Copy and paste between this device and the computer. */
import { useEffect, useEffectEvent, useRef } from 'react';
import { showToast } from '@/components/ui/toast/toast';
import { readLocalClipboard } from '@/platform/clipboardText';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import type { RemoteConnection, RemoteLinkState } from './RemoteConnection';
import { frames } from './remoteFrames';
import { clipboardChord } from './remoteKeys';
import type { RemoteClipboard } from './remoteStatus';

const SHOWN_CHARS = 80;

export function useRemoteClipboard(
  connection: RemoteConnection,
  { clipboard, clipboardError }: Pick<RemoteLinkState, 'clipboard' | 'clipboardError'>,
  platform: string | null,
): { paste: () => Promise<void> } {
  /** The number of the last request whose result or error was shown, since each is shown only once. */
  const lastSeq = useRef(0);
  const isNews = useEffectEvent((seq: number) => {
    if (seq <= lastSeq.current) return false;
    lastSeq.current = seq;
    return true;
  });

  useEffect(() => {
    if (clipboard && isNews(clipboard.seq)) void keepText(clipboard);
  }, [clipboard]);

  useEffect(() => {
    if (clipboardError && isNews(clipboardError.seq)) {
      showToast({ type: 'error', title: t('remoteControl.copyFailed'), message: clipboardError.reason });
    }
  }, [clipboardError]);

  return {
    async paste() {
      const text = await readLocalClipboard();
      if (!text) {
        connection.send(frames.key(clipboardChord(platform, 'v')));
        showToast({ title: t('remoteControl.pasteChordOnly'), durationMs: 2000 });
      } else if (connection.clipboardSet(text, true)) {
        showToast({ title: t('remoteControl.pastedToRemote'), durationMs: 1500 });
      } else {
        showToast({ type: 'error', title: t('remoteControl.clipboardTooLong') });
      }
    },
  };
}

async function keepText({ text }: RemoteClipboard): Promise<void> {
  if (!text) {
    showToast({ type: 'error', title: t('remoteControl.copyEmpty'), durationMs: 2000 });
  } else if ((await copyTextToClipboard(text)) === 'copied') {
    const message = text.length > SHOWN_CHARS ? `${text.slice(0, SHOWN_CHARS)}…` : text;
    showToast({ title: t('remoteControl.copiedToLocal'), message, durationMs: 2000 });
  } else {
    showToast({ type: 'error', title: t('remoteControl.copyFailed') });
  }
}

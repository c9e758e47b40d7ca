/**
 * "/clear", whether typed or chosen, starts a persona's main conversation over. In other conversations it is ordinary
 * text.
 */

import type { SessionComposer } from '@/components/drafts/composerStore';
import { isClearCommand } from '@/sync/personas/startFresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { EMPTY_COMPOSER } from '@/sync/submissions/composerContent';
import { useStartFreshConversation } from '../prompts/useStartFreshConversation';

export function useClearCommand(
  composer: SessionComposer,
  machineId: string | undefined,
  readOnly: boolean,
): { send: () => Promise<void>; clear: (() => void) | undefined } {
  const { sessionId, content, write, takeAway } = composer;
  const wobba = useWobbaStore(({ wobbas }) => wobbas.find(({ mainThreadId }) => mainThreadId === sessionId));
  const { canStartFresh, startFresh } = useStartFreshConversation(wobba ?? null, {
    machineId,
    onStarted: () => {
      // Text that was typed meanwhile stays.
      const { skills, images, attachments } = content();
      takeAway({ ...EMPTY_COMPOSER, skills, images, attachments });
    },
  });
  const isOffered = canStartFresh && !readOnly;
  return {
    send: async () => {
      if (!isOffered || !isClearCommand(content().text)) return composer.send();
      write('');
      void startFresh();
    },
    // The menu has already removed the command from the text, and the user may still decline.
    clear: isOffered ? () => void startFresh() : undefined,
  };
}

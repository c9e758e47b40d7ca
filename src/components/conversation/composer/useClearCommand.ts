/** "/clear", typed or picked, begins a persona's main conversation anew. Elsewhere it is a text like any other. */
import { isClearCommand } from '@/sync/personas/startFresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { EMPTY_COMPOSER } from '@/sync/submissions/composerContent';
import { useStartFreshConversation } from '../prompts/useStartFreshConversation';
import type { SessionComposer } from './composerStore';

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
      // Words typed meanwhile stay.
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
    // The menu has taken the command out of the text, and the user may yet decline.
    clear: isOffered ? () => void startFresh() : undefined,
  };
}

/** Runs the actions that plugins offer on a reply, each with its own mark. */
import { useEffect, useState } from 'react';
import { DONE_FEEDBACK_MS } from '@/hooks/useCopyFeedback';
import { Modal } from '@/modal';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import type { TurnPluginAction } from './turnActions';

export type PluginActionState = 'pending' | 'done';

/** By the action's id. An idle action has no entry. */
export type PluginActionStates = ReadonlyMap<string, PluginActionState>;

const ALL_IDLE: PluginActionStates = new Map();

export function usePluginActionStates() {
  const [states, setStates] = useState(ALL_IDLE);
  const [runner] = useState(() => createRunner(setStates));
  useEffect(() => runner.stopTimers, [runner]);
  return { states, run: runner.run };
}

function createRunner(publish: (states: PluginActionStates) => void) {
  const states = new Map<string, PluginActionState>();
  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  const mark = (id: string, state: PluginActionState | null) => {
    clearTimeout(timers.get(id));
    if (state) states.set(id, state);
    else states.delete(id);
    publish(new Map(states));
  };

  return {
    run: async ({ id, title, run }: TurnPluginAction): Promise<void> => {
      // A menu that was opened earlier still offers it.
      if (states.get(id) === 'pending') return;
      mark(id, 'pending');
      try {
        await run();
        mark(id, 'done');
        timers.set(
          id,
          setTimeout(() => mark(id, null), DONE_FEEDBACK_MS),
        );
      } catch (error) {
        mark(id, null);
        Modal.alert(t('i18nSession.actionFailed', { action: title }), failureText(error));
      }
    },
    stopTimers: () => {
      for (const timer of timers.values()) clearTimeout(timer);
    },
  };
}

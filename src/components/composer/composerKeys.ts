/** Which of the composer's actions a key triggers. */
import type { InputKeyEvent } from '@/components/ui/inputViewport';

export type ComposerKeyAction =
  /** The key does nothing at all. */
  | 'swallow'
  | 'previousEntry'
  | 'nextEntry'
  | 'chooseEntry'
  | 'closeMenu'
  | 'abort'
  | 'send'
  | 'steer'
  | 'cyclePermissionMode';

export type ComposerKeyContext = {
  /** Dictation into this conversation is under way. */
  dictationBlocked: boolean;
  /** Commands or suggestions are offered. */
  menuOpen: boolean;
  canAbort: boolean;
  /** Elsewhere Enter always breaks the line. */
  isDesktop: boolean;
  enterToSend: boolean;
  isAgentWorking: boolean;
  hasContent: boolean;
};

/** Null leaves the key to the input. */
export function composerKeyAction(
  event: InputKeyEvent,
  context: ComposerKeyContext,
): ComposerKeyAction | null {
  const { key, shiftKey } = event;
  if (key === 'Enter' && context.dictationBlocked) return 'swallow';
  if (context.menuOpen) {
    if (key === 'ArrowUp') return 'previousEntry';
    if (key === 'ArrowDown') return 'nextEntry';
    if (key === 'Enter' || (key === 'Tab' && !shiftKey)) return 'chooseEntry';
    if (key === 'Escape') return 'closeMenu';
  }
  if (key === 'Escape') return context.canAbort ? 'abort' : null;
  if (!context.isDesktop) return null;
  if (key === 'Tab') return shiftKey ? 'cyclePermissionMode' : null;
  return key === 'Enter' ? enterAction(event, context) : null;
}

function enterAction(
  { shiftKey, metaKey, ctrlKey }: InputKeyEvent,
  { enterToSend, isAgentWorking, hasContent }: ComposerKeyContext,
): ComposerKeyAction | null {
  if (metaKey || ctrlKey) {
    // Without a running turn there is nothing to steer. An empty composer still has its queued messages.
    return isAgentWorking || !hasContent ? 'steer' : 'send';
  }
  return enterToSend && !shiftKey ? 'send' : null;
}

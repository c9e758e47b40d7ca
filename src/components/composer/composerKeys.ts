/** Which of the composer's actions a key triggers. */
import type { InputKeyEvent } from '@/components/ui/inputViewport';

export type ComposerKeyAction =
  /** The key is ignored, by the input as well. */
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
  /** Whether the user is dictating into this conversation. */
  dictationBlocked: boolean;
  /** Whether commands or suggestions are showing. */
  menuOpen: boolean;
  canAbort: boolean;
  /** On other devices, Enter always adds a line break. */
  isDesktop: boolean;
  enterToSend: boolean;
  isAgentWorking: boolean;
  hasContent: boolean;
};

/** Returns null for a key that the input handles itself. */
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

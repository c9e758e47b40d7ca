import { useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { measureAnchorRect } from '@/components/ui/menu/useContextMenuTrigger';
import { useLatest } from '@/loading/useLatest';
import { selectsTextByLongPress } from '@/platform/nativeTextSelection';
import { type BubbleSelectionState, createBubbleSelection, type SelectableMessage } from './bubbleSelection';

/** Lets a long press select a bubble's text in place. The handlers, refs and `blockLayouts` never change. */
export function useBubbleSelection(message: SelectableMessage) {
  // The compiler mistakes the selection's callbacks for reads of the refs during render.
  'use no memo';
  const bubbleRef = useRef<View>(null);
  const markdownRef = useRef<View>(null);
  const latest = useLatest(message);

  const [state, show] = useState<BubbleSelectionState | null>(null);
  const [{ selection, enabled, longPressContext }] = useState(() => {
    const selection = createBubbleSelection({
      message: () => latest.current,
      measureBubble: () => measureAnchorRect(bubbleRef),
      measureMarkdown: () => measureAnchorRect(markdownRef),
      show,
    });
    const enabled = selectsTextByLongPress();
    return {
      selection,
      enabled,
      longPressContext: enabled ? { openMenuOnly: selection.openMenuOnly } : null,
    };
  });

  const { owner } = message;
  useEffect(() => () => selection.leave(owner), [selection, owner]);

  return {
    /** False for a mouse, which selects by dragging and has a menu on its other button. */
    enabled,
    selecting: state !== null,
    initialSelection: state?.initial,
    selectionKey: state?.nonce ?? 0,
    bubbleRef,
    markdownRef,
    blockLayouts: selection.blockLayouts,
    onLongPress: selection.onLongPress,
    onSelectedTextChange: selection.onSelectedTextChange,
    onSelectionLayout: selection.onSelectionLayout,
    longPressContext,
  };
}

/** Controls the selection of one bubble: what is selected, and the menu beside it. */

import type { SelectionRange } from '@/components/markdown/selection/selectionRange';
import type { LayoutRect } from '@/components/ui/layout/computeLayout';
import { type ContextMenuEntry, isMenuItem } from '@/components/ui/menu/contextMenu';
import { t } from '@/text';
import { closeMessageSelection, useMessageSelectionStore } from './messageSelectionStore';
import {
  type BlockLayouts,
  blockIndexAt,
  initialRangeFor,
  selectionAnchorInMarkdown,
} from './selectionAnchors';

export type BubbleSelectionApi = {
  /** Empty when nothing is selected. */
  selectedText(): string;
  /** The selected text, or else the whole message. */
  copy(): Promise<void>;
};

export type SelectableMessage = {
  /** The id of the message. */
  owner: string;
  markdown: string;
  /** What is copied when nothing is selected. */
  copyText: string;
  buildEntries(api: BubbleSelectionApi): readonly ContextMenuEntry[];
  /** Also tells the user whether it worked. */
  copy(text: string): Promise<void>;
};

/** `nonce` is another number for each start of the text field. */
export type BubbleSelectionState = { initial: SelectionRange; nonce: number };

export type BubblePorts = {
  message(): SelectableMessage;
  measureBubble(): Promise<LayoutRect>;
  measureMarkdown(): Promise<LayoutRect>;
  show(state: BubbleSelectionState | null): void;
};

/** The text field has another height than the blocks, and the list moves a little later to make room for it. */
const SECOND_ANCHOR_AFTER_MS = 250;

export function createBubbleSelection({ message, measureBubble, measureMarkdown, show }: BubblePorts) {
  const blockLayouts: BlockLayouts = new Map();
  let nonce = 0;
  let range: SelectionRange | null = null;
  let selectedText = '';
  let lastBox: LayoutRect | null = null;
  let anchorTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Incremented by every press and every end of a selection, so that a measurement that arrives after either opens
   * nothing.
   */
  let turn = 0;

  function ownMenu() {
    const { menu } = useMessageSelectionStore.getState();
    return menu?.owner === message().owner ? menu : null;
  }

  function clear(): void {
    turn += 1;
    nonce = 0;
    range = null;
    selectedText = '';
    clearTimeout(anchorTimer);
    show(null);
  }

  function select(blockIndex: number | null): void {
    range = initialRangeFor(message().markdown, blockIndex);
    nonce += 1;
    show({ initial: range, nonce });
  }

  async function markdownBox(): Promise<LayoutRect | null> {
    const box = await measureMarkdown();
    if (box.height <= 0) return null;
    lastBox = box;
    return box;
  }

  async function measureAnchors() {
    const [bubbleAnchor, measured] = await Promise.all([measureBubble(), range && markdownBox()]);
    const box = measured ?? lastBox ?? bubbleAnchor;
    const anchor = range
      ? selectionAnchorInMarkdown(box, message().markdown, blockLayouts, range, bubbleAnchor)
      : bubbleAnchor;
    return { anchor, bubbleAnchor };
  }

  async function openMenu(ownTurn: number): Promise<void> {
    const anchors = await measureAnchors();
    if (ownTurn !== turn) return;
    const { owner } = message();
    useMessageSelectionStore
      .getState()
      .open({ owner, ...anchors, dragging: false, entries: entries(), onDismiss: clear });
  }

  async function reanchor(): Promise<void> {
    if (!ownMenu()) return;
    const { anchor, bubbleAnchor } = await measureAnchors();
    const menu = ownMenu();
    if (!menu || (anchor.height <= 0 && bubbleAnchor.height <= 0)) return;
    useMessageSelectionStore.getState().open({
      ...menu,
      anchor: anchor.height > 0 ? anchor : menu.anchor,
      bubbleAnchor: bubbleAnchor.height > 0 ? bubbleAnchor : menu.bubbleAnchor,
      dragging: false,
    });
  }

  function entries(): ContextMenuEntry[] {
    const { owner, buildEntries } = message();
    /** Closing the menu ends the selection, and the chosen action runs only then. */
    let chosenWith: string | null = null;
    const api: BubbleSelectionApi = {
      selectedText: () => chosenWith ?? selectedText,
      copy: () => message().copy(api.selectedText() || message().copyText),
    };
    const closingFirst = (action: () => unknown) => () => {
      chosenWith = selectedText;
      closeMessageSelection(owner);
      return action();
    };
    const selectAll = () => {
      select(null);
      return reanchor();
    };
    const own = buildEntries(api).filter(({ key }) => key !== 'copy');
    return [
      { key: 'copy', label: t('common.copy'), icon: 'copy-outline', onSelect: closingFirst(api.copy) },
      ...(range
        ? [
            {
              key: 'select-all',
              label: t('i18nSession.selectAll'),
              icon: 'text-outline',
              onSelect: selectAll,
            } as const,
          ]
        : []),
      ...own.map((entry) =>
        isMenuItem(entry) ? { ...entry, onSelect: closingFirst(entry.onSelect) } : entry,
      ),
    ];
  }

  return {
    blockLayouts,

    /** Selects the block under the finger. */
    async onLongPress(event?: { nativeEvent?: { pageY?: number } }): Promise<void> {
      const ownTurn = ++turn;
      const pageY = event?.nativeEvent?.pageY;
      const box = await markdownBox();
      if (ownTurn !== turn) return;
      selectedText = '';
      select(box && pageY !== undefined ? blockIndexAt(blockLayouts, pageY - box.y) : null);
      await openMenu(ownTurn);
    },

    openMenuOnly(): Promise<void> {
      selectedText = '';
      range = null;
      return openMenu(++turn);
    },

    onSelectedTextChange(text: string, selected?: SelectionRange, dragging = false): void {
      selectedText = text;
      if (!selected) return;
      range = selected;
      if (dragging) useMessageSelectionStore.getState().setDragging(message().owner, true);
      else if (ownMenu()?.dragging) void reanchor();
    },

    onSelectionLayout(): void {
      void reanchor();
      clearTimeout(anchorTimer);
      anchorTimer = setTimeout(reanchor, SECOND_ANCHOR_AFTER_MS);
    },

    /** Called when the bubble unmounts, or shows another message from now on. */
    leave(owner: string): void {
      closeMessageSelection(owner);
      clear();
    },
  };
}

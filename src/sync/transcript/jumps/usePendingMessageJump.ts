/** Carries out the pending jump of the conversation on screen: loads the message's surroundings, finds it, scrolls to it. */
import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import {
  attemptAnchoredLoad,
  consumeMessageJump,
  type JumpStep,
  type MessageJump,
  nextJumpStep,
  peekMessageJump,
  subscribeMessageJumps,
} from './messageJump';
import type { JumpRow } from './replyJump';

export type PendingMessageJumpOptions = {
  sessionId: string;
  /** Another screen covers the list. The jump waits, since the list can't scroll before it shows again. */
  isCovered?: boolean;
  /** Loads the rows around a message. Resolves to false if that failed. */
  loadAround?: (messageId: string) => Promise<boolean>;
  rows: readonly JumpRow[];
  hasOlder: boolean;
  isLoadingOlder: boolean;
  isCachePlaceholder: boolean;
  isLoaded: boolean;
  loadOlder: () => void;
  /** False when the row can't be scrolled to yet. */
  scrollToIndex: (index: number) => boolean;
  onFound?: (messageId: string) => void;
  onNotFound?: (messageId: string) => void;
};

/** The progress of the search through older pages. Only one page is requested while the rows stay the same. */
const NOT_SEARCHED = { pagesLoaded: 0, rowsKey: '' };

export function usePendingMessageJump(options: PendingMessageJumpOptions): void {
  const { sessionId, isCovered, rows, hasOlder, isLoadingOlder, isCachePlaceholder, isLoaded } = options;
  const jump = useSyncExternalStore(subscribeMessageJumps, () =>
    isCovered ? null : peekMessageJump(sessionId),
  );
  /** The jump whose surroundings were loaded, or could not be. */
  const [anchoredJump, setAnchoredJump] = useState<MessageJump | null>(null);
  const search = useRef(NOT_SEARCHED);

  const canAnchor = options.loadAround !== undefined;
  const loadAround = useEffectEvent(
    async (messageId: string) => (await options.loadAround?.(messageId)) ?? false,
  );

  useEffect(() => {
    search.current = NOT_SEARCHED;
    if (!jump || !canAnchor) return;
    let isWanted = true;
    void attemptAnchoredLoad(
      () => loadAround(jump.messageId),
      () => isWanted,
    ).then(() => {
      if (isWanted) setAnchoredJump(jump);
    });
    return () => {
      isWanted = false;
      setAnchoredJump(null);
    };
  }, [jump, canAnchor]);

  const take = useEffectEvent((step: JumpStep, target: MessageJump) => {
    switch (step.kind) {
      case 'wait':
        return;
      case 'loadOlder': {
        const rowsKey = JSON.stringify([rows.at(0)?.id, rows.at(-1)?.id, rows.length]);
        if (rowsKey === search.current.rowsKey) return;
        search.current = { pagesLoaded: search.current.pagesLoaded + 1, rowsKey };
        options.loadOlder();
        return;
      }
      case 'scroll':
        if (!options.scrollToIndex(step.index)) return;
        consumeMessageJump(target);
        options.onFound?.(target.messageId);
        return;
      case 'notFound':
        consumeMessageJump(target);
        options.onNotFound?.(target.messageId);
    }
  });

  useEffect(() => {
    if (!jump || (canAnchor && anchoredJump !== jump)) return;
    const { messageId } = jump;
    const { pagesLoaded } = search.current;
    take(
      nextJumpStep({ rows, messageId, hasOlder, isLoadingOlder, pagesLoaded, isCachePlaceholder, isLoaded }),
      jump,
    );
  }, [jump, canAnchor, anchoredJump, rows, hasOlder, isLoadingOlder, isCachePlaceholder, isLoaded]);
}

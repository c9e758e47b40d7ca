/** The dialog in which an entry of the user's own shows its page or website. */
import { useEffect, useEffectEvent } from 'react';
import { entryPageHtml, findEntry } from '@/sync/uiSlots/slotState';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';
import { ContentModal } from '../ContentModal';
import type { SlotItemContext } from './SlotItemTarget';
import { UserSlotPage } from './UserSlotPage';

type UserSlotModalProps = { slug: string; entryId: string; context: SlotItemContext; onClose: () => void };

export function UserSlotModal({ slug, entryId, context, onClose }: UserSlotModalProps) {
  const slots = useUiSlotsStore(({ state }) => state);
  const resolved = findEntry(slots, slug, entryId);
  // The entry may have been removed on another device. If it comes back, the dialog must not open by itself.
  const isGone = !resolved;
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (isGone) close();
  }, [isGone]);
  if (!resolved) return null;
  const { title, slot } = resolved.entry;
  return (
    <ContentModal title={title} onClose={onClose}>
      <UserSlotPage
        resolved={resolved}
        html={entryPageHtml(slots, resolved)}
        context={{ slug, entryId, slot, ...context }}
        onClose={onClose}
      />
    </ContentModal>
  );
}

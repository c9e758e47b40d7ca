/** The app has no pages for slot items yet: one that is opened closes at once. */
import { useEffect } from 'react';
import type { SlotItem } from '@/hooks/useSlotItems';

export type SlotItemContext = { sessionId: string; message?: { id: string; text: string } };

/** Entries of the navigation have no conversation. */
export type OpenSlotItem = { item: SlotItem; context?: SlotItemContext };

type SlotItemTargetProps = { open: OpenSlotItem; machineId: string | null; onClose: () => void };

export function SlotItemTarget({ onClose }: SlotItemTargetProps) {
  useEffect(onClose, [onClose]);
  return null;
}

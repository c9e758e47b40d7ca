import {
  ContextMenu,
  type ContextMenuEntry,
  type ContextMenuPoint,
  isMenuItem,
} from '@/components/ui/menu/contextMenu';
import { Modal } from '@/modal';
import { t } from '@/text';

/** Android's alert has room for three buttons, and one of them cancels. */
const ALERT_MAX_ACTIONS = 2;

export function openMobileMessageMenu(entries: readonly ContextMenuEntry[], point: ContextMenuPoint): void {
  const items = entries.filter(isMenuItem);
  if (items.length > ALERT_MAX_ACTIONS) {
    ContextMenu.open({ point, entries });
    return;
  }
  Modal.alert(t('messages.actions'), undefined, [
    ...items.map(({ label, disabled, onSelect }) => ({
      text: label,
      onPress: disabled ? undefined : onSelect,
    })),
    { text: t('common.cancel'), style: 'cancel' },
  ]);
}

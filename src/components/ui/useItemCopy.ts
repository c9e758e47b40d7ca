/** Copies the text of a row on a long press. */
import { useEffect, useRef } from 'react';
import { Modal } from '@/modal';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';

const HOLD_TO_COPY_MS = 500;

export type ItemTexts = { title: string; subtitle?: string; detail?: string };

/** Returns the text for a row's `copy`: the given one, or the most specific one that the row shows. */
function copyTextOf(copy: string | true, { title, subtitle, detail }: ItemTexts): string {
  return copy === true ? detail || subtitle || title : copy;
}

/** Returns the press handlers of a row, or none if there is nothing to copy. */
export function useItemCopy(
  copy: string | boolean | undefined,
  texts: ItemTexts,
): { onPressIn?: () => void; onPressOut?: () => void } {
  const hold = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(hold.current), []);
  if (!copy) return {};
  return {
    onPressIn: () => {
      clearTimeout(hold.current);
      hold.current = setTimeout(() => copyWithNotice(copyTextOf(copy, texts), texts.title), HOLD_TO_COPY_MS);
    },
    onPressOut: () => clearTimeout(hold.current),
  };
}

async function copyWithNotice(text: string, label: string): Promise<void> {
  if ((await copyTextToClipboard(text)) === 'failed') return;
  Modal.alert(t('common.copied'), t('items.copiedToClipboard', { label }));
}

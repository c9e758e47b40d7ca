/** Holding a row copies what it says. */
import { useEffect, useRef } from 'react';
import { Modal } from '@/modal';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';

const HOLD_TO_COPY_MS = 500;

export type ItemTexts = { title: string; subtitle?: string; detail?: string };

/** What a row's `copy` stands for: a text of its own, or the most telling one that the row shows. */
export function copyTextOf(copy: string | true, { title, subtitle, detail }: ItemTexts): string {
  return copy === true ? detail || subtitle || title : copy;
}

/** The press handlers of a row, none where there is nothing to copy. */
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
      hold.current = setTimeout(() => copyAndTell(copyTextOf(copy, texts), texts.title), HOLD_TO_COPY_MS);
    },
    onPressOut: () => clearTimeout(hold.current),
  };
}

async function copyAndTell(text: string, label: string): Promise<void> {
  if ((await copyTextToClipboard(text)) === 'failed') return;
  Modal.alert(t('common.copied'), t('items.copiedToClipboard', { label }));
}

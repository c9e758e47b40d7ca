import { useRef } from 'react';
import { useBriefly } from '@/hooks/useBriefly';
import { permissionModeLabel } from '@/sync/session/permissionModeTable';
import { NORVO_PERMISSION_MODES } from '@/sync/settings/permissionModes';
import { t } from '@/text';

const NOTICE_MS = 4_000;

/** The key skips the mode in which the agent never asks: users must choose that one deliberately. */
const MODES_IN_PASSING = NORVO_PERMISSION_MODES.filter((mode) => mode !== 'bypassPermissions');

let lastKeyWasTab = false;

if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  const note = (event: Event) => {
    lastKeyWasTab = 'key' in event && event.key === 'Tab';
  };
  document.addEventListener('keydown', note, listen);
  document.addEventListener('pointerdown', note, listen);
}

/**
 * Changes the permission mode with Shift+Tab, and shows a notice. The key must still lead keyboard users back through
 * the page: it moves the focus if they came by Tab and typed nothing, and after one round through the modes.
 */
export function usePermissionModeKey(
  mode: string | null | undefined,
  onChange: ((mode: string) => void) | undefined,
) {
  const isPassing = useRef(false);
  const [notice, showNotice] = useBriefly<string>(NOTICE_MS);
  return {
    notice,
    noteFocus: () => {
      isPassing.current = lastKeyWasTab;
    },
    noteTyping: () => {
      isPassing.current = false;
    },
    /** Returns whether the key only changed the mode. */
    press: (): boolean => {
      if (!onChange || isPassing.current) return false;
      const next = MODES_IN_PASSING[MODES_IN_PASSING.findIndex((known) => known === (mode ?? 'default')) + 1];
      const chosen = next ?? MODES_IN_PASSING[0] ?? 'default';
      onChange(chosen);
      showNotice(
        t('common.labelled', { label: t('i18nWobba.permissionMode'), value: permissionModeLabel(chosen) }),
      );
      return next !== undefined;
    },
  };
}

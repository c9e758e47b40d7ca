import { useRef } from 'react';
import { useBriefly } from '@/hooks/useBriefly';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { permissionModeLabel } from '@/sync/session/permissionModeTable';
import { NORVO_PERMISSION_MODES } from '@/sync/settings/permissionModes';
import { t } from '@/text';

const NOTICE_MS = 4_000;

/** The key skips the mode in which the agent never asks: users must choose that one deliberately. */
const MODES_IN_PASSING = NORVO_PERMISSION_MODES.filter((mode) => mode !== 'bypassPermissions');

/**
 * Changes the permission mode with Shift+Tab, and shows a notice. The key must still lead keyboard users back through
 * the page. It moves the focus until they have typed or pressed into the field, since they may only be passing through,
 * or the app has put the focus there; and again after one round through the modes.
 */
export function usePermissionModeKey(
  mode: string | null | undefined,
  onChange: ((mode: string) => void) | undefined,
) {
  const isPassing = useRef(true);
  const [notice, showNotice] = useBriefly<string>(NOTICE_MS);
  return {
    notice,
    /** Call it when the user types or presses into the field. */
    noteUse: () => {
      isPassing.current = false;
    },
    noteBlur: () => {
      // The whole window may have lost the focus, and then gives it back to the field.
      if (isDesktopWeb() && document.hasFocus()) isPassing.current = true;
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

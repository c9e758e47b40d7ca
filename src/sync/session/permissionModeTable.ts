/** How the permission modes look, wherever one is shown. Machines may name further ones, which show as they are called. */
import { t } from '@/text';
import type { Theme } from '@/theme/themeTypes';

type PermissionPalette = Theme['colors']['permission'];

const LABELS = new Map([
  ['default', () => t('agentInput.permissionMode.default')],
  ['acceptEdits', () => t('agentInput.permissionMode.acceptEdits')],
  ['plan', () => t('agentInput.permissionMode.plan')],
  ['bypassPermissions', () => t('agentInput.permissionMode.bypassPermissions')],
]);

const COLORS = new Map<string, keyof PermissionPalette>([
  ['acceptEdits', 'acceptEdits'],
  ['plan', 'plan'],
  ['bypassPermissions', 'bypass'],
  ['read-only', 'readOnly'],
  ['safe-yolo', 'safeYolo'],
  ['yolo', 'yolo'],
]);

export function permissionModeLabel(mode: string): string {
  return LABELS.get(mode)?.() ?? mode;
}

export function permissionModeIcon(mode: string): 'shield-checkmark' | 'create' | 'list' | 'flash' {
  switch (mode) {
    case 'acceptEdits':
      return 'create';
    case 'plan':
      return 'list';
    case 'bypassPermissions':
      return 'flash';
    default:
      return 'shield-checkmark';
  }
}

/** Null for a mode that takes the colour of the text around it. */
export function permissionModeColor(mode: string, palette: PermissionPalette): string | null {
  const name = COLORS.get(mode);
  return name ? palette[name] : null;
}

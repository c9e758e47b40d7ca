/** Describes the keyboard shortcuts for the settings. Each shortcut is handled by the feature that it belongs to. */
import type { IconName } from '@/components/ui/icons/Icon';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { mainModifier } from '@/utils/mainModifier';

export type ShortcutDefinition = {
  id: 'enterToSend' | 'steerSend' | 'cyclePermissionMode' | 'abortTurn' | 'commandPalette';
  /** In the order of pressing. "Mod" is the system's main modifier. */
  keys: readonly string[];
  /** The setting that turns it off. The first is stored with the account, and the second on this device. */
  setting?: 'agentInputEnterToSend' | 'commandPaletteEnabled';
};

export type ShortcutCategory = {
  id: 'composer' | 'session' | 'navigation';
  icon: IconName;
  shortcuts: readonly ShortcutDefinition[];
};

const CATEGORIES: readonly ShortcutCategory[] = [
  {
    id: 'composer',
    icon: 'create-outline',
    shortcuts: [
      { id: 'enterToSend', keys: ['Enter'], setting: 'agentInputEnterToSend' },
      { id: 'steerSend', keys: ['Mod', 'Enter'] },
      { id: 'cyclePermissionMode', keys: ['Shift', 'Tab'] },
    ],
  },
  { id: 'session', icon: 'flash-outline', shortcuts: [{ id: 'abortTurn', keys: ['Esc'] }] },
  {
    id: 'navigation',
    icon: 'compass-outline',
    shortcuts: [{ id: 'commandPalette', keys: ['Mod', 'K'], setting: 'commandPaletteEnabled' }],
  },
];

const KEY_SIGNS = new Map([
  ['Enter', '↵'],
  ['Shift', '⇧'],
  ['Backspace', '⌫'],
]);

/** Returns an empty list on phones and tablets, where the app has no shortcuts. */
export function groupedShortcutsForPlatform(): readonly ShortcutCategory[] {
  return isDesktopWeb() ? CATEGORIES : [];
}

/** Returns the label on the key. */
export function renderShortcutKey(key: string): string {
  if (key === 'Mod') return mainModifier();
  return KEY_SIGNS.get(key) ?? key;
}

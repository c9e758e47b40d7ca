export { ShortcutsSettingsScreen as default } from '@/components/settings/shortcuts/ShortcutsSettingsScreen';

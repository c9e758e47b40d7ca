export { ThemeSettingsPanel as default } from '@/components/settings/theme/ThemeSettingsPanel';

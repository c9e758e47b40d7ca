export { AboutSettingsScreen as default } from '@/components/settings/AboutSettingsPanel';

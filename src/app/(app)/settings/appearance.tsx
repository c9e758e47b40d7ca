export { AppearanceSettingsScreen as default } from '@/components/settings/general/AppearanceSettingsScreen';

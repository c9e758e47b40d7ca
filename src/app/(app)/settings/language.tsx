export { LanguageSettingsScreen as default } from '@/components/settings/general/LanguageSettingsScreen';

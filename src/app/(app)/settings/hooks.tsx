export { HooksSettingsScreen as default } from '@/components/settings/hooks/HooksSettingsScreen';

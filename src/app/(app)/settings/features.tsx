export { FeaturesSettingsScreen as default } from '@/components/settings/general/FeaturesSettingsScreen';

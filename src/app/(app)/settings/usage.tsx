export { UsageSettingsScreen as default } from '@/components/models/usage/UsageSettingsScreen';

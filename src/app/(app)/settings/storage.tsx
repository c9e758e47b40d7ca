export { StorageSettingsScreen as default } from '@/components/settings/storage/StorageSettingsScreen';

export { PhoneUseSettingsScreen as default } from '@/components/machines/PhoneUseSettingsScreen';

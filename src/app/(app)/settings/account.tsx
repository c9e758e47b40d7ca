export { AccountSettingsScreen as default } from '@/components/account/AccountSettingsScreen';

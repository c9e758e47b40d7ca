export { SettingsLayout as default } from '@/components/settings/SettingsLayout';

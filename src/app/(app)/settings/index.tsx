export { SettingsIndexScreen as default } from '@/components/settings/home/SettingsIndexScreen';

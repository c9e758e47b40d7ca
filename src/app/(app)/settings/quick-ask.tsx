export { QuickAskSettingsScreen as default } from '@/components/quickAsk/QuickAskSettingsScreen';

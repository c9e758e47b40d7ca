export { VoiceSettingsScreen as default } from '@/components/settings/voice/VoiceSettingsScreen';

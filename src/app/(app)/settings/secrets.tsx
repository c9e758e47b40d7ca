export { SecretsSettingsScreen as default } from '@/components/vault/SecretsSettingsScreen';

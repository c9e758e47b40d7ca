export { OrletSetupScreen as default } from '@/components/machines/OrletSetupScreen';

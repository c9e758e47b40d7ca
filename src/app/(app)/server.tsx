export { ServerConfigScreen as default } from '@/components/signIn/ServerConfigScreen';

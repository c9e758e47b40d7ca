export { ServerConfigScreen as default } from '@/auth/account/ServerConfigScreen';

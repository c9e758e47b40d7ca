export { OAuthCallback as default } from '@/auth/account/OAuthCallback';

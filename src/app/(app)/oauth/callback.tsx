export { OAuthCallback as default } from '@/components/signIn/OAuthCallback';

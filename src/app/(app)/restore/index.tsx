export { Restore as default } from '@/auth/account/LoginScreens';

export { RestoreManual as default } from '@/auth/account/LoginScreens';

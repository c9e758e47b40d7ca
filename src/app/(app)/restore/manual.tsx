export { RestoreManual as default } from '@/components/signIn/LoginScreens';

export { Restore as default } from '@/components/signIn/LoginScreens';

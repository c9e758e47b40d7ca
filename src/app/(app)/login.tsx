export { Login as default } from '@/components/signIn/LoginScreens';

export { Login as default } from '@/auth/account/LoginScreens';

export { SessionInfoRoute as default } from '@/components/conversation/detail/SessionInfoRoute';

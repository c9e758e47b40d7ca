export { SessionHistory as default } from '@/components/conversation/history/SessionHistory';

export { SessionSearchScreen as default } from '@/components/conversation/history/SessionSearchScreen';

export { MessageViewScreen as default } from '@/components/conversation/history/MessageViewScreen';

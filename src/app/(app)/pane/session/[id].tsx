export { PaneSessionScreen as default } from '@/components/conversation/routes/PaneSessionScreen';

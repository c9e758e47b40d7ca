export { InteractionEntry as default } from '@/components/conversation/routes/InteractionEntry';

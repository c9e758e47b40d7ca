export { InteractionEntry as default } from '@/components/decisions/InteractionEntry';

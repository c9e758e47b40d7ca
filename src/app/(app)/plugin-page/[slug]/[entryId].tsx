export { UserSlotRoute as default } from '@/components/plugins/slots/UserSlotRoute';

export { CompanionDevicesScreen as default } from '@/components/machines/companion/CompanionDevicesScreen';

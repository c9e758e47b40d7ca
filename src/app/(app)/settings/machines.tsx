export { MachinesSettingsScreen as default } from '@/components/machines/list/MachinesSettingsScreen';

export { MachineDetailScreen as default } from '@/components/machines/detail/MachineDetailScreen';

export { HostedMachinesScreen as default } from '@/components/machines/hosted/HostedMachinesScreen';

export { DeviceInfo as default } from '@/components/dev/diagnostics/DeviceInfo';

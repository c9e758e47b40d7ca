export { LogsScreen as default } from '@/components/dev/diagnostics/LogsScreen';

export { HostedMachineBuyScreen as default } from '@/components/machines/hosted/HostedMachineBuyScreen';

export { RemoteControlScreen as default } from '@/components/remote/RemoteControlScreen';

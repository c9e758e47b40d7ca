export { RemoteControlDeepLink as default } from '@/components/remote/RemoteControlDeepLink';

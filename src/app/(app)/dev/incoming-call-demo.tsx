export { IncomingCallDemoScreen as default } from '@/components/dev/IncomingCallDemoScreen';

export { ProgressGroupsDev as default } from '@/components/dev/ProgressFixtures';

export { ProgressDeadlineDev as default } from '@/components/dev/ProgressFixtures';

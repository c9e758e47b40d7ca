export { ProgressRepoFilterDev as default } from '@/components/dev/ProgressFixtures';

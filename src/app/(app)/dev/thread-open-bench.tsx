export { ThreadOpenBench as default } from '@/components/dev/ThreadOpenBench';

export { DetailItemRoute as default } from '@/components/conversation/detail/DetailItemRoute';

export { DetailsRoute as default } from '@/components/conversation/detail/DetailsRoute';

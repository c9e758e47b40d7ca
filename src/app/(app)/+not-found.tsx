export { UnknownAddress as default } from '@/components/shell/stack/UnknownAddress';

export { redirectSystemPath } from '@/components/shell/links/systemLinks';

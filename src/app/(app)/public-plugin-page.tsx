export { PublicPluginPageRoute as default } from '@/components/plugins/page/PublicPluginPageRoute';

export { ChangelogScreen as default } from '@/components/shell/changelog/ChangelogScreen';

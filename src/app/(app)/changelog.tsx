export { ChangelogScreen as default } from '@/components/updates/changelog/ChangelogScreen';

export { ArchivedThreadsScreen as default } from '@/components/settings/archived/ArchivedThreadsScreen';

export { FilesScreen as default } from '@/components/files/changes/FilesScreen';

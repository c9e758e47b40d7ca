export { FileScreen as default } from '@/components/files/FilePreviewScreens';

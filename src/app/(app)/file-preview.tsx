export { AttachmentFileScreen as default } from '@/components/files/FilePreviewScreens';

export { ToolImageCapDev as default } from '@/components/dev/ToolImageCapDev';

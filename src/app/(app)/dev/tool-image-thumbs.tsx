export { ToolImageThumbsDev as default } from '@/components/dev/ToolImageThumbsDev';

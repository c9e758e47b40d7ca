export { MarkdownMathDev as default } from '@/components/dev/MarkdownMathDev';

export { TypographyScreen as default } from '@/components/dev/TypographyScreen';

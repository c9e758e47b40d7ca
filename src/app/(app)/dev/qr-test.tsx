export { QRTest as default } from '@/components/dev/QRTest';

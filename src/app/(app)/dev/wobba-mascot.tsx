export { WobbaMascotDev as default } from '@/components/dev/WobbaMascotDev';

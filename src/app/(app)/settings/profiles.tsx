export { ProfileManager as default } from '@/components/models/manager/ProfileManager';

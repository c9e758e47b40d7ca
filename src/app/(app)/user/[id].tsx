export { UserProfileScreen as default } from '@/components/account/friends/UserProfileScreen';

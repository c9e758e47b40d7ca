export { FriendsScreen as default } from '@/components/account/friends/FriendsScreen';

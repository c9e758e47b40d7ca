export { SearchFriendsScreen as default } from '@/components/account/friends/SearchFriendsScreen';

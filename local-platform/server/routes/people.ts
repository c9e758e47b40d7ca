/** Friends and notices: on a server with nobody else on it, there are none. */
import { json, Refusal, type Route } from '../http';

const nobody = () => {
  throw new Refusal(404, { error: 'User not found' });
};

export const peopleRoutes: Route[] = [
  { method: 'GET', path: '/v1/friends', signedIn: () => json({ friends: [] }) },
  { method: 'GET', path: '/v1/user/search', signedIn: () => json({ users: [] }) },
  { method: 'GET', path: '/v1/user/{id}', signedIn: nobody },
  { method: 'POST', path: '/v1/friends/add', signedIn: nobody },
  { method: 'POST', path: '/v1/friends/remove', signedIn: nobody },
  { method: 'GET', path: '/v1/feed', signedIn: () => json({ items: [], hasMore: false }) },
];

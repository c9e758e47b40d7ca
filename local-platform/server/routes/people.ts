/** Other users, friendships with them, and notifications. */
import { z } from 'zod';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

const OtherSchema = z.object({ uid: z.string() });

export function peopleRoutes({ people }: Services): Route[] {
  // Describes the other user as the caller sees them, which is why both ids go into the lookup.
  // Refuses with 404 if there is no such profile.
  const answer = (otherId: string, userId: string) => {
    const user = people.profile(otherId, userId);
    if (!user) throw new Refusal(404, { error: 'User not found' });
    return json({ user });
  };
  return [
    {
      method: 'GET',
      path: '/v1/friends',
      signedIn: (_, userId) => json({ friends: people.friendsOf(userId) }),
    },
    {
      method: 'GET',
      path: '/v1/user/search',
      signedIn: ({ query }, userId) => json({ users: people.search(query.get('query') ?? '', userId) }),
    },
    { method: 'GET', path: '/v1/user/{id}', signedIn: ({ param }, userId) => answer(param('id'), userId) },
    {
      method: 'POST',
      path: '/v1/friends/add',
      signedIn: ({ body }, userId) => {
        const { uid } = checked(OtherSchema, body);
        if (!people.befriend(userId, uid)) throw new Refusal(404, { error: 'Both need a GitHub account' });
        // The profile is read now, before the other side accepts, so the answer shows the state
        // right after the request. Then `afterwards` makes the same call with the ids swapped, as
        // if the other user had answered, but only for users who accept at once.
        return {
          ...answer(uid, userId),
          afterwards: () => people.acceptsAtOnce(uid) && people.befriend(uid, userId),
        };
      },
    },
    {
      method: 'POST',
      path: '/v1/friends/remove',
      signedIn: ({ body }, userId) => {
        const { uid } = checked(OtherSchema, body);
        // The result isn't looked at, so the answer is the other user's current profile in any
        // case.
        people.part(userId, uid);
        return answer(uid, userId);
      },
    },
    { method: 'GET', path: '/v1/feed', signedIn: () => json({ items: [], hasMore: false }) },
  ];
}

/** Keeps the account's profile, friends, feed and other data of the server up to date. */
import { z } from 'zod';
import { readPushToken } from '@/platform/pushToken';
import { captureAccount } from '@/sync/server/captureAccount';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import type { RelationshipStatus, UserProfile } from '../account/userProfile';
import { findUser, getFriendsList } from '../api/apiFriends';
import { registerPushToken } from '../api/apiPush';
import { syncOtaTicket } from '../ota/otaTicket';
import { profileParse } from '../settings/profile';
import { storage } from '../store/storage';
import { fetchUiSlots } from '../uiSlots/uiSlotsStore';
import { refreshAccountFeatures } from './accountFeatures';
import { refreshFeed } from './feedRefresh';
import { InvalidateSync } from './invalidateSync';
import { checkNativeUpdate } from './nativeUpdateCheck';
import type { SyncContext } from './syncContext';

const TicketSchema = z.object({ ticket: z.string() });
/** The relationships that the list of friends shows. */
const SHOWN: ReadonlySet<RelationshipStatus> = new Set(['friend', 'pending', 'requested']);

export function createAccountRefresh(context: SyncContext) {
  /** A loop for data that can wait: a failed fetch is logged and not retried. */
  const loopOfAttempts = (name: string, fetch: () => Promise<void>) =>
    new InvalidateSync(async () => {
      if (!context.hasServerAccess()) return;
      try {
        await fetch();
      } catch (error) {
        frontendLog(`🧩 Failed to fetch ${name}: ${errorText(error)}`, 'warn');
      }
    });

  async function fetchProfile(): Promise<void> {
    if (!context.hasServerAccess()) {
      void refreshAccountFeatures(null);
      void syncOtaTicket(null, null);
      return;
    }
    void refreshAccountFeatures(context.request);
    void syncOtaTicket(fetchUpdateTicket, context.getAccountId() ?? 'account');

    const isCurrent = captureAccount();
    const response = await context.request('/v1/account/profile');
    if (!response.ok) throw new Error(`Failed to fetch profile: ${response.status}`);
    const profile = profileParse(await response.json());
    // An unreadable profile is parsed as an empty one, which would look like the sign-in of another account.
    if (isCurrent() && profile.id) storage.getState().applyProfile(profile);
  }

  async function fetchUpdateTicket(): Promise<string | null> {
    const response = await context.request('/v1/ota/ticket');
    return response.ok ? (TicketSchema.safeParse(await response.json()).data?.ticket ?? null) : null;
  }

  async function fetchFriends(): Promise<void> {
    const isCurrent = captureAccount();
    const friends = await getFriendsList();
    if (!isCurrent()) return;
    const { friends: previous, applyFriends } = storage.getState();
    applyFriends(friends);

    // A friend who left while this device was away is merely missing from the list. So is everybody from an unreadable list,
    // hence each missing friend is looked up.
    const listed = new Set(friends.map(({ id }) => id));
    const missing = [...previous.values()].filter(({ id, status }) => !listed.has(id) && SHOWN.has(status));
    const found = await Promise.all(missing.map(lookUpAgain));
    if (isCurrent() && missing.length > 0) applyFriends(found.flatMap((user) => user ?? []));
  }

  /** A user whose request fails stays unknown and is looked up again the next time. */
  async function assumeUsers(userIds: readonly string[]): Promise<void> {
    const { users: known, applyUsers } = storage.getState();
    const unknownIds = [...new Set(userIds)].filter((id) => !known.has(id));
    if (unknownIds.length === 0 || !context.hasServerAccess()) return;
    const isCurrent = captureAccount();
    const found = new Map<string, UserProfile | null>();
    const lookUp = async (id: string) => {
      const user = await findUser(id).catch(() => undefined);
      if (user !== undefined) found.set(id, user);
    };
    await Promise.all(unknownIds.map(lookUp));
    if (isCurrent() && found.size > 0) applyUsers(found);
  }

  const profileSync = new InvalidateSync(fetchProfile);
  let isNativeUpdateKnown = true;
  const nativeUpdateSync = new InvalidateSync(async () => {
    const serverUrl = context.getAvailableServerUrl();
    isNativeUpdateKnown = !serverUrl || (await checkNativeUpdate(serverUrl));
  });

  return {
    profileSync,
    nativeUpdateSync,
    friendsSync: loopOfAttempts('friends', fetchFriends),
    /** Friend requests are part of the list of friends. */
    friendRequestsSync: new InvalidateSync(async () => {
      frontendLog('👥 fetchFriendRequests called - now handled by fetchFriends', 'debug');
    }),
    feedSync: loopOfAttempts('feed', () => refreshFeed(context, assumeUsers)),
    uiSlotsSync: loopOfAttempts('UI slots', fetchUiSlots),
    pushTokenSync: new InvalidateSync(registerDevice),
    refreshProfile: () => profileSync.invalidateAndAwait(),
    /** Never fails; resolves to whether the server answered. */
    refreshNativeUpdate: async () => {
      await nativeUpdateSync.invalidateAndAwait();
      return isNativeUpdateKnown;
    },
    assumeUsers,
  };
}

/** Undefined when the server can't say. */
async function lookUpAgain(friend: UserProfile): Promise<UserProfile | undefined> {
  const user = await findUser(friend.id).catch(() => undefined);
  return user === null ? { ...friend, status: 'none' } : user;
}

async function registerDevice(): Promise<void> {
  try {
    const token = await readPushToken();
    if (!token) return;
    await registerPushToken(token);
    frontendLog('Push token registered successfully', 'debug');
  } catch (error) {
    frontendLog(`Failed to register push token: ${errorText(error)}`, 'warn');
  }
}

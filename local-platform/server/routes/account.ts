/** The data of a signed-in account: profile, settings, password, devices. */
import { z } from 'zod';
import { accountData, PASSWORD_MIN_LENGTH } from '../accounts';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/**
 * Serves what a signed-in user reads and changes about the own account, with the user's id passed
 * to each handler beside the request. Settings and push tokens lie in the store under a prefix
 * derived from that id, while profile, password and removal go through the accounts service.
 * Settings are one string with a version that rises by one with each save, and the value is
 * missing until the first save. Changes that other devices should notice are also sent out through
 * the pushes service.
 */
type Settings = { value?: string; version: number };

/**
 * The settings are one opaque string to the server: they are replaced as a whole and never parsed
 * or merged here.
 */
const SettingsChangeSchema = z.object({ settings: z.string(), expectedVersion: z.int() });
const PasswordSchema = z.object({ password: z.string(), currentPassword: z.string().optional() });
const CallStateSchema = z.object({
  callUuid: z.string().min(1),
  action: z.enum(['answered', 'declined', 'missed']),
});
const PushTokenSchema = z.object({ token: z.string().min(1) });

export function accountRoutes({
  store,
  accounts,
  connections,
  balance,
  tokens,
  pushes,
  disconnect,
}: Services): Route[] {
  // The read and the write below both build the key here, so they can't drift apart.
  const settingsKey = (userId: string) => `${accountData(userId)}settings`;
  // An account that has saved nothing counts as version 0, so its first save has to send 0 as the
  // expected version.
  const settingsOf = (userId: string) => store.get<Settings>(settingsKey(userId)) ?? { version: 0 };

  return [
    {
      method: 'GET',
      path: '/v1/account/profile',
      // The connections are spread last, so a field of theirs would replace a field of the same
      // name above.
      signedIn: (_, userId) => {
        const account = accounts.get(userId);
        return json({
          id: userId,
          timestamp: account?.updatedAt,
          firstName: null,
          lastName: null,
          email: account?.email,
          hasPassword: true,
          username: null,
          avatar: null,
          ...connections.of(userId),
        });
      },
    },
    {
      method: 'GET',
      path: '/v1/balance/status',
      signedIn: (_, userId) => json({ ...balance.of(userId), rateYuanPerMToken: 8 }),
    },
    {
      method: 'GET',
      path: '/v1/account/settings',
      signedIn: (_, userId) => {
        const { value, version } = settingsOf(userId);
        return json({ settings: value, settingsVersion: version });
      },
    },
    {
      method: 'POST',
      path: '/v1/account/settings',
      signedIn: ({ body }, userId) => {
        const { settings: value, expectedVersion } = checked(SettingsChangeSchema, body);
        const current = settingsOf(userId);
        // This keeps two devices from overwriting each other. If both read version 3, the first
        // save stores version 4. The second still expects 3 and gets a 409 with the current string
        // and version 4, from which it can merge and try again.
        if (expectedVersion !== current.version) {
          const { value: currentSettings, version: currentVersion } = current;
          return json({ success: false, error: 'version-mismatch', currentSettings, currentVersion }, 409);
        }
        // There is no await between the version check and the write, so no other request can slip
        // in and take the same version number.
        const settings: Settings = { value, version: current.version + 1 };
        store.set(settingsKey(userId), settings);
        // The push follows the write and carries the new value with its version, so a device that
        // receives it knows what to expect at its next save.
        pushes.update(userId, { t: 'update-account', id: userId, settings });
        return json({ success: true });
      },
    },
    {
      method: 'POST',
      path: '/v1/account/password',
      signedIn: async ({ body }, userId) => {
        const { password, currentPassword = '' } = checked(PasswordSchema, body);
        const email = accounts.get(userId)?.email ?? '';
        // The new password is measured before the current one is verified, so a short one gets a
        // 400 whether or not the current password is right.
        if (password.length < PASSWORD_MIN_LENGTH) throw new Refusal(400, { error: 'weak_password' });
        // Signing in serves as the check of the current password, and only whether it succeeds
        // matters. A body without a current password is tried with an empty one instead of being
        // turned down as malformed.
        if (!(await accounts.signIn(email, currentPassword))) {
          throw new Refusal(403, { error: 'current_password_invalid' });
        }
        await accounts.setPassword(userId, password);
        return json({ email, pendingEmail: null });
      },
    },
    {
      method: 'DELETE',
      path: '/v1/account',
      // Nothing is awaited between the three steps, so no other request is handled while the
      // account is only partly gone.
      signedIn: (_, userId) => {
        accounts.remove(userId);
        tokens.revokeAll(userId);
        disconnect(userId);
        return json({ success: true });
      },
    },
    // Features are on unless they are listed as false.
    { method: 'GET', path: '/v1/features', signedIn: () => json({ features: {} }) },
    // No updates are published here, so there is no ticket for any.
    { method: 'GET', path: '/v1/ota/ticket', signedIn: () => json({ ticket: null }) },
    // Stops the call from ringing on other devices.
    {
      method: 'POST',
      path: '/v1/push/live-call-state',
      signedIn: ({ body }, userId) => {
        const state = checked(CallStateSchema, body);
        // The time is the server's, so devices with different clocks get the same value.
        pushes.send(userId, 'ephemeral', { type: 'live-call', ...state, timestamp: Date.now() });
        return json({ success: true });
      },
    },
    {
      method: 'POST',
      path: '/v1/push-tokens',
      signedIn: ({ body }, userId) => {
        const { token } = checked(PushTokenSchema, body);
        // The token is part of the key. Registering it again replaces the one record and renews
        // its time, so repeated registrations leave no duplicates.
        store.set(`${accountData(userId)}push-token/${token}`, { registeredAt: Date.now() });
        return json({ success: true });
      },
    },
    {
      method: 'DELETE',
      path: '/v1/push-tokens/{token}',
      signedIn: ({ param }, userId) => {
        // The key has to be built exactly as at registration. The answer is a success even for a
        // token that was never registered.
        store.delete(`${accountData(userId)}push-token/${param('token')}`);
        return json({ success: true });
      },
    },
  ];
}

/** The host's credential store: one sign-in, kept for all windows and renewed here. */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type Commands, command, type HostParts } from '../command';

const CredentialsSchema = z.object({
  accessToken: z.string(),
  refreshToken: z.string(),
  userId: z.string(),
  accessExpiresAtMs: z.number(),
  refreshExpiresAtMs: z.number(),
  machineId: z.string().nullable().default(null),
  /** The server that issued the tokens. */
  serverUrl: z.string().default(''),
});
type Credentials = z.infer<typeof CredentialsSchema>;

const RenewedSchema = z.object({
  accessToken: z.string(),
  refreshToken: z.string(),
  expiresIn: z.number(),
  refreshExpiresIn: z.number(),
});

const CREDENTIALS = 'desktop/credentials';
const CHOSEN_SERVER = 'desktop/server-url';

export const credentialCommands = ({ store, windows }: HostParts): Commands => {
  // The renewal under way, shared by all callers, so that windows asking at the same time send the
  // refresh token once.
  let renewal: Promise<Credentials> | null = null;

  const renew = async (stored: Credentials): Promise<Credentials> => {
    const response = await fetch(`${stored.serverUrl}/v1/auth/refresh`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refreshToken: stored.refreshToken }),
    });
    const answer = await response.text();
    // The store may have changed while the request ran. This check must precede the 401 branch,
    // which would otherwise delete the credentials of a newer sign-in.
    if (store.get<Credentials>(CREDENTIALS)?.refreshToken !== stored.refreshToken) {
      throw new OperationError('Somebody signed in or out during the renewal');
    }
    // Only a 401 ends the sign-in. After another failure, such as a 503, the stored tokens stay
    // and a later call can try again.
    if (response.status === 401) {
      store.delete(CREDENTIALS);
      windows.emit('local-auth-event', { type: 'auth-require-login' });
      throw new OperationError(`refresh terminal: ${answer}`);
    }
    if (!response.ok) throw new OperationError(`The server answered ${response.status}`);
    // An answer of another shape throws here, before anything is stored.
    const { accessToken, refreshToken, expiresIn, refreshExpiresIn } = RenewedSchema.parse(
      JSON.parse(answer),
    );
    // Lifetimes arrive in seconds and are kept as points in time in milliseconds: an `expiresIn`
    // of 900 gives now + 900,000. The user, machine and server carry over from the old record.
    const renewed = {
      ...stored,
      accessToken,
      refreshToken,
      accessExpiresAtMs: Date.now() + expiresIn * 1000,
      refreshExpiresAtMs: Date.now() + refreshExpiresIn * 1000,
    };
    // Stored before the event goes out, so a window that reacts by asking for the credentials gets
    // the new ones.
    store.set(CREDENTIALS, renewed);
    windows.emit('local-auth-event', { type: 'auth-tokens-rotated', ...renewed });
    return renewed;
  };

  return {
    /** Returns nothing when the credentials belong to another server than the current one, which must not see them. */
    norvo_auth_get_credentials() {
      const stored = store.get<Credentials>(CREDENTIALS);
      const chosen = store.get<string>(CHOSEN_SERVER);
      // The servers are compared only when both are known. Credentials without a recorded server
      // are returned, marked with `issuerMissing`.
      if (!stored || (chosen && stored.serverUrl && chosen !== stored.serverUrl)) return null;
      return { ...stored, issuerMissing: !stored.serverUrl };
    },

    norvo_auth_save_credentials: command(z.object({ args: CredentialsSchema }), ({ args }) =>
      store.set(CREDENTIALS, args),
    ),

    /** This machine has models of its own and doesn't use other keys. */
    norvo_managed_llm_keys_save: command(
      z.object({ args: z.looseObject({ records: z.object() }) }),
      () => {},
    ),

    norvo_auth_clear_credentials: () => store.delete(CREDENTIALS),

    norvo_auth_set_server_url: command(z.object({ serverUrl: z.string().nullable() }), ({ serverUrl }) =>
      store.set(CHOSEN_SERVER, serverUrl),
    ),

    norvo_auth_force_refresh_now: command(
      z.object({ presentedAccessToken: z.string() }),
      ({ presentedAccessToken }) => {
        const stored = store.get<Credentials>(CREDENTIALS);
        if (!stored) throw new OperationError('refresh terminal: nobody is signed in');
        // Another window was faster: its new tokens serve this one too.
        if (stored.accessToken !== presentedAccessToken) return stored;
        // Cleared after success and failure alike; otherwise a failed renewal would be handed to
        // every later caller. A caller that still presents the current token afterwards starts a
        // new one.
        renewal ??= renew(stored).finally(() => {
          renewal = null;
        });
        return renewal;
      },
    ),
  };
};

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
  /** The issuer. */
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
  let renewal: Promise<Credentials> | null = null;

  const renew = async (held: Credentials): Promise<Credentials> => {
    const response = await fetch(`${held.serverUrl}/v1/auth/refresh`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ refreshToken: held.refreshToken }),
    });
    const answer = await response.text();
    if (store.get<Credentials>(CREDENTIALS)?.refreshToken !== held.refreshToken) {
      throw new OperationError('Somebody signed in or out during the renewal');
    }
    if (response.status === 401) {
      store.delete(CREDENTIALS);
      windows.tell('local-auth-event', { type: 'auth-require-login' });
      throw new OperationError(`refresh terminal: ${answer}`);
    }
    if (!response.ok) throw new OperationError(`The server answered ${response.status}`);
    const { accessToken, refreshToken, expiresIn, refreshExpiresIn } = RenewedSchema.parse(
      JSON.parse(answer),
    );
    const renewed = {
      ...held,
      accessToken,
      refreshToken,
      accessExpiresAtMs: Date.now() + expiresIn * 1000,
      refreshExpiresAtMs: Date.now() + refreshExpiresIn * 1000,
    };
    store.set(CREDENTIALS, renewed);
    windows.tell('local-auth-event', { type: 'auth-tokens-rotated', ...renewed });
    return renewed;
  };

  return {
    /** Nothing when they belong to another server than the one in use: it must not see them. */
    norvo_auth_get_credentials() {
      const held = store.get<Credentials>(CREDENTIALS);
      const chosen = store.get<string>(CHOSEN_SERVER);
      if (!held || (chosen && held.serverUrl && chosen !== held.serverUrl)) return null;
      return { ...held, issuerMissing: !held.serverUrl };
    },

    norvo_auth_save_credentials: command(z.object({ args: CredentialsSchema }), ({ args }) =>
      store.set(CREDENTIALS, args),
    ),

    /** This machine has models of its own, and no use for keys of others. */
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
        const held = store.get<Credentials>(CREDENTIALS);
        if (!held) throw new OperationError('refresh terminal: nobody is signed in');
        // Another window was faster: its new tokens serve this one too.
        if (held.accessToken !== presentedAccessToken) return held;
        renewal ??= renew(held).finally(() => {
          renewal = null;
        });
        return renewal;
      },
    ),
  };
};

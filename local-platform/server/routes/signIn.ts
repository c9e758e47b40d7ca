/** Sign-in and sign-up with email and password, and the renewal of tokens. */
import { z } from 'zod';
import { PASSWORD_MIN_LENGTH } from '../accounts';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/**
 * Trimming comes before the length check, so an address of nothing but spaces is refused. The
 * handlers receive the trimmed address.
 */
const EmailSchema = z.object({ email: z.string().trim().min(1) });
/**
 * The password has no minimum here because sign-in uses this schema too: a short password there is
 * simply wrong and gets 401. Sign-up checks the length itself.
 */
const CredentialsSchema = EmailSchema.extend({ password: z.string(), machineId: z.string().optional() });
const RefreshSchema = z.object({ refreshToken: z.string(), machineId: z.string().optional() });

export function signInRoutes({ accounts, tokens, log }: Services): Route[] {
  return [
    {
      method: 'POST',
      path: '/v1/auth/check-email',
      open: ({ body }) => {
        const exists = accounts.find(checked(EmailSchema, body).email) !== undefined;
        // Accounts are created here only with a password, so one answer serves for both fields.
        return json({ exists, hasPassword: exists });
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/login',
      open: async ({ body }) => {
        const { email, password, machineId } = checked(CredentialsSchema, body);
        const account = await accounts.signIn(email, password);
        if (!account) throw new Refusal(401, { error: 'Wrong e-mail address or password' });
        return json(tokens.issue(account.userId, machineId));
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/register',
      open: async ({ body }) => {
        const { email, password, machineId } = checked(CredentialsSchema, body);
        // Tested before `create`, so a password that is too short leaves no account behind.
        if (password.length < PASSWORD_MIN_LENGTH) {
          throw new Refusal(400, { error: `Use at least ${PASSWORD_MIN_LENGTH} characters` });
        }
        const account = await accounts.create(email, password);
        if (!account) throw new Refusal(409, { error: 'That e-mail address already has an account' });
        return json(tokens.issue(account.userId, machineId));
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/refresh',
      open: ({ body }) => {
        // Parsed without `checked`, so that a malformed body gets the same 401 and
        // 'refresh_token_invalid' as a bad token, and clients have one case to handle.
        const request = RefreshSchema.safeParse(body);
        const answer = request.success
          ? tokens.refresh(request.data.refreshToken, request.data.machineId)
          : 'refresh_token_invalid';
        // `refresh` returns a string when it refuses, and that string is the error code for the
        // client. Anything else is the answer with the new tokens.
        if (typeof answer === 'string') throw new Refusal(401, { error: answer });
        return json(answer);
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/request-password-reset',
      open: ({ body }) => {
        // The address isn't looked up, so the answer is the same whether or not it has an account.
        log(`${checked(EmailSchema, body).email} asks for a new password; no e-mail leaves this machine`);
        return json({ success: true });
      },
    },
  ];
}

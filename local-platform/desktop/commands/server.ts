/*
 * Passes an HTTP request on to the platform's own server and returns the answer as plain data,
 * whatever its status.
 */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type Commands, command } from '../command';

const RequestSchema = z.object({
  endpoint: z.url(),
  path: z.string().startsWith('/v1/'),
  method: z.string().default('GET'),
  headers: z.record(z.string(), z.string()).default({}),
  body: z.string().nullish(),
});

export const serverCommands = (): Commands => ({
  norvo_cloud_http_request: command(z.object({ args: RequestSchema }), async ({ args }, { origin }) => {
    const { endpoint, path, method, headers, body } = args;
    // Only the origin of the endpoint counts. Its path is dropped, since the request goes to the
    // caller's origin followed by `path`, which has to begin with `/v1/`.
    if (new URL(endpoint).origin !== origin) throw new OperationError(`This host reaches only ${origin}`);
    const response = await fetch(origin + path, { method, headers, body });
    return {
      status: response.status,
      headers: Object.fromEntries(response.headers),
      body: await response.text(),
    };
  }),
});

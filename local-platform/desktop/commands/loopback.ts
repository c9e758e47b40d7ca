/** The port to which the system's browser comes back from a sign-in. */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { htmlPage } from '../../server/htmlPage';
import { type Commands, command } from '../command';

const ListenSchema = z.object({
  timeoutMs: z.number(),
  onEvent: z.custom<(event: unknown) => void>((value) => typeof value === 'function'),
});

/** Shown in the system's browser, which can't know whether the sign-in succeeds: only the app learns that. */
const RETURNED = htmlPage('Back to the app', '<p>You can close this tab and go on in the app.</p>');

export const loopbackCommands = (): Commands => {
  const closers = new Map<number, () => void>();

  const listen = async ({ timeoutMs, onEvent }: z.infer<typeof ListenSchema>): Promise<string> => {
    // Neither the port nor its timer keeps the process of a closed platform alive.
    const server = createServer().unref();
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    const { port } = server.address() as AddressInfo;
    let timer: NodeJS.Timeout | undefined;
    try {
      return await new Promise((resolve, reject) => {
        timer = setTimeout(
          () => reject(new OperationError('loopback listener timed out')),
          timeoutMs,
        ).unref();
        closers.set(port, () => reject(new OperationError('loopback listener closed')));
        server.on('request', ({ url = '' }, response) => {
          response.setHeader('Connection', 'close');
          if (!/^\/callback\/?(\?|$)/.test(url)) return void response.writeHead(404).end();
          response.writeHead(200, RETURNED.headers).end(RETURNED.body, () => resolve(url));
        });
        onEvent({ port });
      });
    } finally {
      clearTimeout(timer);
      closers.delete(port);
      server.close().closeAllConnections();
    }
  };

  return {
    oauth_loopback_listen: command(ListenSchema, listen),
    oauth_loopback_close: command(z.object({ port: z.number() }), ({ port }) => closers.get(port)?.()),
  };
};

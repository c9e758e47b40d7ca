/** The host's end of the page's bridge: commands come in over HTTP, events go out over a lasting connection. */
import type { IncomingHttpHeaders } from 'node:http';
import { z } from 'zod';
import { OperationError } from '../contract';
import { checked, json, Refusal, type Route } from '../server/http';
import type { Services } from '../server/services';
import { allCommands } from './commands/all';
import { daemonNews } from './commands/daemon';
import { openWindows } from './windows';

const CallSchema = z.object({
  window: z.string(),
  /** The window's number for this call. */
  call: z.number(),
  args: z.record(z.string(), z.unknown()),
});

const CHANNEL = /^__CHANNEL__:(\d+)$/;

export function desktopRoutes(services: Services): Route[] {
  const { faults, log } = services;
  const windows = openWindows(services.onLocalEvent);
  const commands = allCommands({ ...services, windows });
  const unknown = new Set<string>();

  const answer = async (name: string, args: unknown, origin: string) => {
    try {
      const planned = await faults.takeAnswer(name);
      if (planned?.error !== undefined) return { error: planned.error };
      if (planned?.body !== undefined) return { result: planned.body };
      const command = commands.get(name);
      if (command) return { result: (await command(args, origin)) ?? null };
      if (!unknown.has(name)) log(`The desktop host does not know the command ${name}`);
      unknown.add(name);
      return { error: `Command ${name} not found` };
    } catch (error) {
      if (!(error instanceof OperationError))
        log(`${name} failed: ${error instanceof Error ? error.stack : error}`);
      return { error: error instanceof Error ? error.message : String(error) };
    }
  };

  return [
    {
      method: 'GET',
      path: '/desktop/events/{window}',
      open: ({ headers, param }) => {
        refuseOtherPages(headers);
        return windows.connect(param('window'), daemonNews(faults.standing.desktop));
      },
    },
    {
      method: 'POST',
      path: '/desktop/commands/{name}',
      open: async ({ headers, param, body }) => {
        refuseOtherPages(headers);
        const { window, call, args } = checked(CallSchema, body);
        const origin = `http://${headers.host}`;
        const channel = CHANNEL.exec(String(args.onEvent))?.[1];
        if (channel === undefined) return json(await answer(param('name'), args, origin));

        // Such a call lasts, and a browser has only six connections to a server. Its answer comes with the events:
        // so it also stays behind the channel's last message.
        const tell = windows.reach(window);
        if (!tell) return json({ error: 'The window does not hear the desktop host' });
        const callback = Number(channel);
        let index = 0;
        const onEvent = (message: unknown) => tell({ callback, data: { index: index++, message } });
        void answer(param('name'), { ...args, onEvent }, origin).then((data) => {
          tell({ callback, data: { index, end: true } });
          tell({ call, data });
        });
        return { status: 202 };
      },
    },
  ];
}

/** Pages of other ports on this computer may talk to the server, but never run commands on the machine. */
function refuseOtherPages({ origin, host }: IncomingHttpHeaders): void {
  // Browsers leave the origin out only where a page reads from its own server, or can't read the answer.
  if (origin && origin !== `http://${host}`) throw new Refusal(403, { error: 'Only for the app itself' });
}

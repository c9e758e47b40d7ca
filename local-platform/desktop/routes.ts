/** The host's end of the page's bridge: commands come in over HTTP, events go out over a lasting connection. */
import { createHash, timingSafeEqual } from 'node:crypto';
import { z } from 'zod';
import { OperationError } from '../contract';
import { htmlPage } from '../server/htmlPage';
import { type ApiRequest, checked, json, Refusal, type Route } from '../server/http';
import { refuseOtherPages } from '../server/origins';
import type { Services } from '../server/services';
import type { Caller } from './command';
import { allCommands } from './commands/all';
import { daemonNews } from './commands/daemon';
import { openWindows } from './windows';

const CallSchema = z.object({
  window: z.string(),
  /** The number by which the window knows this call. */
  call: z.number(),
  args: z.record(z.string(), z.unknown()),
});

type CommandAnswer = { result: unknown } | { error: string };

const WRONG_ADDRESS = 'Open the desktop app by the whole address that the platform printed when it started.';

const digest = (text: string) => createHash('sha256').update(text).digest();

const CHANNEL = /^__CHANNEL__:(\d+)$/;

export function desktopRoutes(services: Services): Route[] {
  const { faults, desktopSecret, log } = services;
  const windows = openWindows(services.onLocalEvent);
  const commands = allCommands({ ...services, windows });
  const unknown = new Set<string>();

  const knowsSecret = ({ query }: ApiRequest) =>
    timingSafeEqual(digest(query.get('secret') ?? ''), digest(desktopSecret));

  /** Every user and program of this computer can reach the port, and the host runs commands without a sign-in. */
  const refuseStrangers = (request: ApiRequest) => {
    refuseOtherPages(request.headers);
    if (!knowsSecret(request)) throw new Refusal(403, { error: WRONG_ADDRESS });
  };

  const run = async (name: string, args: unknown, caller: Caller): Promise<CommandAnswer> => {
    try {
      const command = commands.get(name);
      if (command) return { result: (await command(args, caller)) ?? null };
      if (!unknown.has(name)) log(`The desktop host does not know the command ${name}`);
      unknown.add(name);
      return { error: `Command ${name} not found` };
    } catch (error) {
      if (!(error instanceof OperationError))
        log(`${name} failed: ${error instanceof Error ? error.stack : error}`);
      return { error: error instanceof Error ? error.message : String(error) };
    }
  };

  const answer = (name: string, args: unknown, caller: Caller) =>
    faults.answer(
      name,
      () => run(name, args, caller),
      ({ error, body }) => {
        if (error !== undefined) return { error };
        return body === undefined ? undefined : { result: body };
      },
    );

  return [
    {
      method: 'GET',
      path: '/desktop',
      open: (request) =>
        knowsSecret(request)
          ? null
          : { ...htmlPage('This address is not complete', `<p>${WRONG_ADDRESS}</p>`), status: 403 },
    },
    {
      method: 'GET',
      path: '/desktop/events/{window}',
      open: (request) => {
        refuseStrangers(request);
        const news = daemonNews(faults.standing.desktop, services.machines.machine.browser.source);
        return windows.connect(request.param('window'), news);
      },
    },
    {
      method: 'POST',
      path: '/desktop/commands/{name}',
      open: async (request) => {
        refuseStrangers(request);
        const { headers, param, body } = request;
        const { window, call, args } = checked(CallSchema, body);
        const caller = { id: window, origin: `http://${headers.host}` };
        const channel = CHANNEL.exec(String(args.onEvent))?.[1];
        if (channel === undefined) return json(await answer(param('name'), args, caller));

        // A call with a channel lasts, and a browser opens only six connections to a server. So its answer is sent with
        // the events, which also puts it after the channel's last message.
        const send = windows.reach(window);
        if (!send) return json({ error: 'The window does not hear the desktop host' });
        const callback = Number(channel);
        let index = 0;
        const onEvent = (message: unknown) => send({ callback, data: { index: index++, message } });
        void answer(param('name'), { ...args, onEvent }, caller).then((data) => {
          send({ callback, data: { index, end: true } });
          send({ call, data });
        });
        return { status: 202 };
      },
    },
  ];
}

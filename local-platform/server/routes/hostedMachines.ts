/** Rented machines, and the page that each of them serves. */
import { z } from 'zod';
import { PLANS, REGIONS, TERMS } from '../hostedCatalog';
import { escaped, htmlPage } from '../htmlPage';
import { checked, json, type Route } from '../http';
import type { Services } from '../services';

const BASE = '/v1/hosted-machines';

/**
 * An order and a renewal share this schema, so a new entry in TERMS is accepted by both at once.
 */
const MonthsSchema = z.literal(TERMS);
const OrderSchema = z.object({
  regionId: z.string(),
  planId: z.string(),
  months: MonthsSchema,
  sitePrefix: z.string(),
});
const RenewalSchema = z.object({ months: MonthsSchema });
const SwitchSchema = z.object({ enabled: z.boolean() });
/**
 * Zero and negative sizes fail here with the body check. Fractions pass, since nothing asks for a
 * whole number.
 */
const DiskSchema = z.object({ targetGiB: z.number().positive() });
const RestartSchema = z.object({ target: z.enum(['agent', 'app', 'caddy', 'all']) });

export function hostedMachineRoutes({ hosted, accounts }: Services): Route[] {
  type SignedIn = Extract<Route, { signedIn: unknown }>['signedIn'];
  // Builds a route below BASE that needs a signed-in user, and puts the ownership check before the
  // handler. The handlers below therefore pass on the id without checking it themselves.
  const route = (method: Route['method'], path: string, answer: SignedIn): Route => ({
    method,
    path: BASE + path,
    signedIn: (request, userId) => {
      // The path template decides, not the request: '/{id}/renew' is checked, while '/regions'
      // names no machine and isn't. A new route about one machine must start with exactly '/{id}',
      // or it runs without this check. The result is ignored, so `checkOwner` can stop a request
      // only by throwing.
      if (path.startsWith('/{id}')) hosted.checkOwner(request.param('id'), userId);
      return answer(request, userId);
    },
  });
  const done = () => json({ success: true });

  return [
    route('GET', '', async (_, userId) => json({ machines: await hosted.list(userId) })),
    route('POST', '', ({ body }, userId) => json(hosted.create(userId, checked(OrderSchema, body)))),
    route('GET', '/regions', () => json({ regions: REGIONS, defaultRegionId: REGIONS[0]?.regionId })),
    route('GET', '/plans', ({ query }) => json({ plans: PLANS.get(query.get('regionId') ?? '') ?? [] })),
    route('GET', '/prefix-available', ({ query }) => {
      // A null reason means that the prefix can be had. Otherwise the client gets the reason along
      // with `available: false`.
      const reason = hosted.prefixProblem(query.get('prefix') ?? '');
      return json({ available: reason === null, reason });
    }),
    route('GET', '/suggested-prefix', (_, userId) =>
      json({ suggested: hosted.suggestPrefix(accounts.get(userId)?.email ?? ''), available: true }),
    ),
    route('DELETE', '/{id}', async ({ param }) => {
      // Awaited so that a failed deletion reaches the client as an error and not as `success:
      // true`.
      await hosted.delete(param('id'));
      return done();
    }),
    route('POST', '/{id}/finalize', async ({ param }) => json(await hosted.finalize(param('id')))),
    route('POST', '/{id}/renew', async ({ param, body }) =>
      json(await hosted.renew(param('id'), checked(RenewalSchema, body).months)),
    ),
    route('POST', '/{id}/auto-renew', ({ param, body }) => {
      hosted.setAutoRenew(param('id'), checked(SwitchSchema, body).enabled);
      return done();
    }),
    route('POST', '/{id}/expand-disk', ({ param, body }) =>
      json(hosted.expandDisk(param('id'), checked(DiskSchema, body).targetGiB)),
    ),
    route('POST', '/{id}/rebind-agent', async ({ param }) => {
      await hosted.rebindAgent(param('id'));
      return done();
    }),
    route('POST', '/{id}/update', ({ param }) => {
      // Nothing is awaited here, so the answer confirms the call and tells nothing about how the
      // update ends.
      hosted.startUpdate(param('id'));
      return done();
    }),
    route('DELETE', '/{id}/app', ({ param }) => {
      hosted.removeApp(param('id'));
      return done();
    }),
    route('POST', '/{id}/restart-services', async ({ param, body }) =>
      json(await hosted.restartServices(param('id'), checked(RestartSchema, body).target)),
    ),
    route('POST', '/{id}/status-probe', ({ param }) => json(hosted.probe(param('id')))),
    route('GET', '/{id}/invocations/{invocationId}', ({ param }) =>
      json(hosted.invocation(param('id'), param('invocationId'))),
    ),
    route('POST', '/{id}/reboot', async ({ param }) => {
      await hosted.reboot(param('id'));
      return done();
    }),
    {
      method: 'GET',
      path: '/sites/{prefix}/?',
      // This route is written out instead of built with `route`, because visitors of a site aren't
      // signed in and its path lies outside BASE.
      open: ({ param }) => {
        const site = hosted.page(param('prefix'));
        if (!site) return { status: 404, body: 'There is no such site' };
        // A site that exists but has any status other than 'active' gives 503, which keeps it
        // apart from an unknown prefix with its 404.
        if (site.status !== 'active') return { status: 503, body: 'The site is not running' };
        return htmlPage(escaped(site.sitePrefix), '<p>This site runs on a rented machine.</p>');
      },
    },
  ];
}

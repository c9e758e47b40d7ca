/** Connects and disconnects the user's accounts on other services. */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { htmlPage } from '../htmlPage';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/**
 * Links other services to a user's account and removes them again. WeChat takes a detour through a
 * page: a signed-in request creates a ticket, and the browser, which has no token, proves with it
 * for whom it acts. The tickets are kept in memory and shared by the three WeChat routes, so a
 * restart voids the open ones. Other services are connected directly by their name.
 */
const TicketSchema = z.object({ ticket: z.string() });

export function connectionRoutes({ origin, connections, pushes }: Services): Route[] {
  /** The user who is about to link WeChat, by the ticket in the address of the page. */
  const linking = new Map<string, string>();

  // Tells whether there was something to disconnect, which the route turns into a success or a
  // 404.
  const disconnect = (userId: string, service: string) => {
    const current = connections.of(userId);
    // These three have a field of their own, which is set to null, while all other services are
    // entries in a list. Comparing with literals also lets TypeScript accept the name as a key.
    if (service === 'github' || service === 'wechat' || service === 'apple') {
      if (!current[service]) return false;
      connections.change(userId, { [service]: null });
      pushes.update(userId, { t: 'update-account', id: userId, [service]: null });
      return true;
    }
    const connectedServices = current.connectedServices.filter((id) => id !== service);
    connections.change(userId, { connectedServices });
    // The list gets shorter only if the service was in it. Removing b from [a, b] leaves one of
    // two and gives true, while removing c leaves both and gives false.
    return connectedServices.length < current.connectedServices.length;
  };

  return [
    {
      method: 'GET',
      path: '/v1/connect/wechat/params',
      signedIn: (_, userId) => {
        const ticket = randomUUID();
        // The ticket is remembered with the user before the address is handed out, so the page can
        // be opened at once.
        linking.set(ticket, userId);
        return json({ url: `${origin}/connect/wechat?ticket=${ticket}` });
      },
    },
    {
      method: 'GET',
      path: '/connect/wechat',
      open: ({ query }) => {
        const { ticket } = checked(TicketSchema, Object.fromEntries(query));
        // Opening the page only checks the ticket and doesn't use it up, so it can be reloaded.
        // The check also means that only a ticket issued here is written into the form.
        if (!linking.has(ticket)) throw new Refusal(404, { error: 'This link is not valid any more' });
        return htmlPage(
          'Link your WeChat?',
          `<p>This page stands in for WeChat’s.</p>
<form method="post" action="/connect/wechat">
  <input type="hidden" name="ticket" value="${ticket}">
  <button class="primary">Link it</button>
</form>`,
        );
      },
    },
    {
      method: 'POST',
      path: '/connect/wechat',
      open: ({ body }) => {
        const { ticket } = checked(TicketSchema, body);
        const userId = linking.get(ticket);
        if (!userId) throw new Refusal(404, { error: 'This link is not valid any more' });
        // A ticket links once. Sending the form again gets the 404 above.
        linking.delete(ticket);
        // The ticket doubles as the WeChat id, which makes each simulated account a different one.
        const wechat = { openid: ticket, nickname: 'Sam on WeChat', headimgurl: '' };
        connections.change(userId, { wechat });
        // The push carries the same object that was just stored, so the app can show the link
        // without asking for it.
        pushes.update(userId, { t: 'update-account', id: userId, wechat });
        return htmlPage('Linked', '<p>Go back to the app.</p>');
      },
    },
    {
      method: 'POST',
      path: '/v1/connect/{service}/register',
      signedIn: ({ param }, userId) => {
        connections.connect(userId, param('service'));
        return json({ success: true });
      },
    },
    {
      method: 'DELETE',
      path: '/v1/connect/{service}',
      signedIn: ({ param }, userId) => {
        if (!disconnect(userId, param('service'))) throw new Refusal(404, { error: 'It is not connected' });
        return json({ success: true });
      },
    },
  ];
}

/** The organisation of all accounts here. The neighbours are its members, and whoever signs up owns it too. */
import type { Account } from '../accounts';
import { escaped, htmlPage } from '../htmlPage';
import { json, type Route } from '../http';
import type { Services } from '../services';

const roleOf = (account: Account | undefined) => (account?.isNeighbour ? 'member' : 'owner');

export function organisationRoutes({ accounts }: Services): Route[] {
  return [
    {
      method: 'GET',
      path: '/v1/tenant/me',
      signedIn: (_, userId) => json({ membership: { role: roleOf(accounts.get(userId)), status: 'active' } }),
    },
    {
      method: 'GET',
      path: '/console/tenant',
      open: () => {
        const members = accounts
          .all()
          .map((account) => `<p>${escaped(account.email)}: ${roleOf(account)}</p>`);
        return htmlPage('Your organisation', members.join(''));
      },
    },
  ];
}

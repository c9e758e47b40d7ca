/** Ties the requests for updates to the signed-in account, by a ticket that the server gives out. */
import { otaService } from '@/platform/otaService';
import { checkForOtaUpdate } from './otaUpdates';

export const OTA_TICKET_PARAM = 'ota-ticket';

let lastCall = 0;
/** Whose ticket was set last; null after a sign-out, undefined until anything has been set. */
let ticketAccount: string | null | undefined;
/** The service keeps its parameters from one launch to the next. */
let mayHoldTicket = true;

/** Without an account, the ticket is removed. Never fails. */
export async function syncOtaTicket(
  fetchTicket: (() => Promise<string | null>) | null,
  account: string | null,
): Promise<void> {
  if (!otaService.enabled) return;
  lastCall += 1;
  const call = lastCall;
  const isLatest = () => call === lastCall;
  try {
    if (fetchTicket && account) {
      const ticket = await fetchTicket();
      if (!ticket || !isLatest()) return;
      mayHoldTicket = true;
      await otaService.setRequestParam(OTA_TICKET_PARAM, ticket);
      if (!isLatest()) return;
      const isOtherAccount = ticketAccount !== undefined && ticketAccount !== account;
      ticketAccount = account;
      if (isOtherAccount) void checkForOtaUpdate({ force: true });
    } else if (mayHoldTicket) {
      await otaService.setRequestParam(OTA_TICKET_PARAM, null);
      if (!isLatest()) return;
      ticketAccount = null;
      mayHoldTicket = false;
    }
  } catch {
    // The account's next refresh tries again.
  }
}

/*
 * Checks that a request names a vendor with at least one character, then passes it to the
 * subscriptions part of the machine. The check operation repeats the status and adds a reachable
 * flag that is true whatever the status says.
 */
import { z } from 'zod';
import { type MachineParts, type Operations, operation } from './operation';

const ofVendor = z.object({ vendor: z.string().min(1) });

export const subscriptionOperations = ({ subscriptions }: MachineParts): Operations => ({
  'subscription-status': operation(ofVendor, ({ vendor }) => subscriptions.status(vendor)),

  'check-subscription': operation(ofVendor, ({ vendor }) => ({
    ...subscriptions.status(vendor),
    reachable: true,
  })),

  'connect-subscription': operation(ofVendor, ({ vendor }) => subscriptions.connect(vendor)),

  'disconnect-subscription': operation(
    ofVendor.extend({ logout: z.boolean().default(false) }),
    ({ vendor, logout }) => subscriptions.disconnect(vendor, logout),
  ),
});

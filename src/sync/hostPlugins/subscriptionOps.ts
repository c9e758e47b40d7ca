/** The subscriptions of vendors that a machine's plugins connect to its agents. */
import { z } from 'zod';
import { optionalFlag, optionalText } from '@/utils/lenient';
import { askMachine, foldFailure, type MachineAnswer, refusal, withPayload } from '../ops/envelope';
import { changeModels } from '../ops/modelLists';
import type { RpcParams } from '../socket/localHost';

const flag = z.boolean().catch(false);

const SubscriptionSchema = z.object({
  /** The vendor's own tool is signed in on the machine. */
  loggedIn: flag,
  granted: flag,
  /** The machine's agents can use it. */
  connected: flag,
  /** The outcome of the last test. */
  reachable: optionalFlag,
  /** False when the vendor's tool is missing. */
  installed: optionalFlag,
});

export type SubscriptionStatus = MachineAnswer & z.infer<typeof SubscriptionSchema> & { vendor: string };

/** The form in which the device stores a status. */
export const KeptSubscriptionSchema = SubscriptionSchema.extend({
  vendor: z.string(),
  success: optionalFlag,
  error: optionalText,
  message: optionalText,
});

export const machineSubscriptionStatus = (machineId: string, vendor: string) =>
  ask(machineId, 'subscription-status', { vendor }, (error) => ({ error }));

/** Tests the connection. */
export const machineCheckSubscription = (machineId: string, vendor: string) =>
  ask(machineId, 'check-subscription', { vendor }, (error) => ({ error, reachable: false }));

export const machineConnectSubscription = (machineId: string, vendor: string) =>
  change(machineId, 'connect-subscription', { vendor });

/** `logout` also signs the vendor's own tool out. */
export const machineDisconnectSubscription = (machineId: string, vendor: string, logout: boolean) =>
  change(machineId, 'disconnect-subscription', { vendor, logout });

type VendorParams = RpcParams & { vendor: string };

const change = (machineId: string, method: string, params: VendorParams) =>
  ask(machineId, method, params, refusal, changeModels);

async function ask(
  machineId: string,
  method: string,
  params: VendorParams,
  onFailure: (error: string) => MachineAnswer,
  call: (machineId: string, method: string, params: RpcParams) => Promise<MachineAnswer> = askMachine,
): Promise<SubscriptionStatus> {
  const request = foldFailure(() => call(machineId, method, params), onFailure, 'error');
  return { vendor: params.vendor, ...(await withPayload(request, SubscriptionSchema)) };
}

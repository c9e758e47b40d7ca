/** The properties of this build's edition that screens use. */
import { privateDeploymentPolicy } from '@/sync/server/endpointPolicy';
import { buildSetting } from './buildSettings';
import { type AuthMethod, currentEdition, type EditionFeatures } from './editions';

export type ClientEdition = {
  id: string;
  displayName: string;
  authMethods: readonly AuthMethod[];
  openRegistration: boolean;
  payments: boolean;
  features: EditionFeatures;
};

export function clientEdition(): ClientEdition {
  const { id, displayName, server, features } = currentEdition;
  const { authMethods, openRegistration, payments } = server;
  return { id, displayName, authMethods, openRegistration, payments, features };
}

export function authRequired(): boolean {
  return currentEdition.client.requireAuth;
}

/** Whether users may bring their own keys for model providers. */
export function byokAllowed(): boolean {
  return currentEdition.client.byokPolicy !== 'proxy-only';
}

export function hostedMachinesEnabled(): boolean {
  return currentEdition.server.hostedMachines || buildSetting('NORVO_HOSTED_MACHINES') === 'on';
}

export function paymentsEnabled(): boolean {
  return currentEdition.server.payments;
}

export function privateDeployment(): boolean {
  return privateDeploymentPolicy();
}

export function socialLoginAllowed(): boolean {
  return currentEdition.server.authMethods.some((method) => method !== 'email-password');
}

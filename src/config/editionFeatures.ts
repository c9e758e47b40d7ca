/** The properties of this build's edition that screens use. */
import { privateDeploymentPolicy } from '@/sync/server/endpointPolicy';
import { buildSetting } from './buildSettings';
import { buildVariant } from './buildVariant';
import { type AuthMethod, currentEdition, currentEditionNetwork, type EditionFeatures } from './editions';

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

/** Whether the edition lets agents run the models that come with it, and no others. */
export function modelsLocked(): boolean {
  return buildVariant.lockedModelIds !== null;
}

/** Whether users may add models that run with their own keys. */
export function ownModelsAllowed(): boolean {
  return byokAllowed() && !modelsLocked();
}

/** Whether the platform provides models of its own. */
export function managedModelsOffered(): boolean {
  return buildVariant.allowManagedProxy;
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

/** Whether the app reports how it is used, unless the user forbids it. */
export function usageDataShared(): boolean {
  return currentEditionNetwork.telemetryEnabled;
}

export function signInMethodOffered(method: AuthMethod): boolean {
  return currentEdition.server.authMethods.includes(method);
}

export function socialLoginAllowed(): boolean {
  return currentEdition.server.authMethods.some((method) => method !== 'email-password');
}

/** What iOS builds leave out to suit the store, and where credit may be topped up. */
import { applicationId, type PlatformName, platformName } from '@/platform/runningApp';
import { hostedMachinesEnabled, paymentsEnabled } from './editionFeatures';

/** A prefix that ends with "/" hides only what lies below it. */
export const IOS_HIDDEN_ROUTE_PREFIXES: readonly string[] = [
  '/zen',
  '/friends',
  '/user/',
  '/dev',
  '/demo',
  '/changelog',
  '/terminal',
  '/settings/hosted-machines',
  '/settings/hosted-machine-buy',
  '/settings/voice',
  '/settings/shortcuts',
  '/settings/features',
];

/** The ending of the application id of builds made for end-to-end tests. */
export const IOS_E2E_BUNDLE_SUFFIX = '.e2e';

const IOS_E2E_ROUTE_PREFIXES: readonly string[] = ['/dev'];

export function isIosStorefrontBuild(platform: PlatformName = platformName()): boolean {
  return platform === 'ios';
}

export function iapTopUpRequired(platform: PlatformName = platformName()): boolean {
  return isIosStorefrontBuild(platform);
}

export function changelogVisible(platform: PlatformName = platformName()): boolean {
  return !isIosStorefrontBuild(platform);
}

export function hostedConsoleLinkAllowed(platform: PlatformName = platformName()): boolean {
  return !isIosStorefrontBuild(platform);
}

export function hostedPurchaseAllowed(platform: PlatformName = platformName()): boolean {
  return !isIosStorefrontBuild(platform) && hostedMachinesEnabled();
}

export function isRouteHiddenOnStorefront(
  path: string,
  platform: PlatformName = platformName(),
  bundleId: string | null = applicationId(),
): boolean {
  if (!isIosStorefrontBuild(platform)) return false;
  const route = path.replace(/[?#].*$/s, '').replace(/\/+$/, '') || '/';
  const matches = (prefix: string) =>
    route === prefix || route.startsWith(prefix.endsWith('/') ? prefix : `${prefix}/`);
  if (isIosE2EBuild(bundleId) && IOS_E2E_ROUTE_PREFIXES.some(matches)) return false;
  return IOS_HIDDEN_ROUTE_PREFIXES.some(matches);
}

export function browserOAuthLoginAllowed(): boolean {
  return true;
}

export function managedModelsVisible(): boolean {
  return true;
}

/** Whether prices, balance and buying appear at all. */
export function moneySurfaceVisible(): boolean {
  return paymentsEnabled();
}

export function topUpAllowed(): boolean {
  return paymentsEnabled();
}

export function isIosE2EBuild(bundleId: string | null = applicationId()): boolean {
  return bundleId?.endsWith(IOS_E2E_BUNDLE_SUFFIX) ?? false;
}

/** Where the app runs. Browsers, the desktop host shell and Node are all "web" and have no application id. */
export type PlatformName = 'ios' | 'android' | 'web';

export function platformName(): PlatformName {
  return 'web';
}

export function applicationId(): string | null {
  return null;
}

/** The origin that serves the page, or null where no server does. */
export function pageOrigin(): string | null {
  const origin = typeof location === 'undefined' ? null : location.origin;
  return origin?.startsWith('http') ? origin : null;
}

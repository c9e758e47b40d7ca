/** The browser that phones lay over an app for a sign-in. Web pages and the desktop have none, and go other ways. */
export type SignInBrowserOutcome =
  { type: 'success'; url: string } | { type: 'cancel' | 'dismiss' | 'locked' | 'other' };

/** Settles when the browser has closed, which it does by itself on reaching the return address. */
export async function openSignInBrowser(_url: string, _returnUrl: string): Promise<SignInBrowserOutcome> {
  return { type: 'other' };
}

/** Hears the links that the system hands to the running app; gives the function that ends it. */
export function listenAppLinks(_listener: (url: string) => void): () => void {
  return () => {};
}

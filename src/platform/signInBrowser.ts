/** The browser that phones lay over an app for a sign-in. Web pages and the desktop have none, and go other ways. */
export type SignInBrowserOutcome =
  { type: 'success'; url: string } | { type: 'cancel' | 'dismiss' | 'locked' | 'other' };

/** Settles when the browser has closed, which it does by itself on reaching the return address. */
export async function openSignInBrowser(_url: string, _returnUrl: string): Promise<SignInBrowserOutcome> {
  return { type: 'other' };
}

/** Whether the app ended last time while the sign-in browser was open. Nothing then waits for the answer any more. */
export const endedDuringSignIn: boolean = false;

/** Calls back for links that the system hands to the running app. Returns the function that removes the listener. */
export function listenAppLinks(_listener: (url: string) => void): () => void {
  return () => {};
}

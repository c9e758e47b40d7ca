/**
 * The subscriptions with vendors of models that the machine's agents may use. One is connected from the start. The
 * owner signs in to the other on a page that stands in for the vendor's.
 */
import { randomUUID } from 'node:crypto';
import { OperationError, type RecordStore } from '../contract';

export const READY_VENDOR = 'claude';
/** Also the id of the plugin that connects the subscription. */
export const SIGN_IN_VENDOR = 'codex';

const connectedKey = (vendor: string) => `machine/subscription/${vendor}`;
const ATTEMPT_KEY = 'machine/subscription-sign-in';
const TOKEN_KEY = 'machine/subscription-token';

export class Subscriptions {
  onChange = () => {};

  constructor(
    private readonly store: RecordStore,
    private readonly vendorUrl: string,
  ) {}

  isConnected(vendor: string): boolean {
    return this.store.get<boolean>(connectedKey(vendor)) ?? vendor === READY_VENDOR;
  }

  connected(): string[] {
    return [READY_VENDOR, SIGN_IN_VENDOR].filter((vendor) => this.isConnected(vendor));
  }

  status(vendor: string) {
    const connected = this.isConnected(vendor);
    const loggedIn = vendor === SIGN_IN_VENDOR ? !!this.store.get(TOKEN_KEY) : connected;
    return { success: true, vendor, installed: true, loggedIn, granted: connected, connected };
  }

  connect(vendor: string) {
    if (vendor === SIGN_IN_VENDOR && !this.store.get(TOKEN_KEY)) {
      return { ...this.status(vendor), success: false, error: 'Sign in to the vendor first.' };
    }
    return this.#switch(vendor, true);
  }

  disconnect(vendor: string, logout: boolean) {
    if (logout && vendor === SIGN_IN_VENDOR) this.store.delete(TOKEN_KEY);
    return this.#switch(vendor, false);
  }

  /** The vendor's own tool has a sign-in too. Here it completes at once. */
  signInOnComputer(): void {
    this.store.set(TOKEN_KEY, randomUUID());
  }

  /** Returns the page on which the owner allows the access. */
  startSignIn(): { authorizeUrl: string } {
    const state = randomUUID();
    this.store.set(ATTEMPT_KEY, state);
    const redirect_uri = new URL('/auth/callback', this.vendorUrl).href;
    return { authorizeUrl: `${this.vendorUrl}/authorize?${new URLSearchParams({ redirect_uri, state })}` };
  }

  /** @param callbackUrl the address to which that page has led */
  async finishSignIn(callbackUrl: unknown): Promise<{ signedIn: true }> {
    const answer = new URL(String(callbackUrl), this.vendorUrl).searchParams;
    if (answer.get('state') !== this.store.get(ATTEMPT_KEY)) {
      throw new OperationError('This is the answer to another sign-in.');
    }
    this.store.delete(ATTEMPT_KEY);
    const code = answer.get('code');
    if (!code) throw new OperationError('The vendor was not allowed to share your subscription.');
    const response = await fetch(`${this.vendorUrl}/token`, {
      method: 'POST',
      body: JSON.stringify({ code }),
    });
    if (!response.ok) throw new OperationError('The vendor does not know this sign-in any more.');
    const { token } = await response.json();
    this.store.set(TOKEN_KEY, token);
    return { signedIn: true };
  }

  #switch(vendor: string, connected: boolean) {
    this.store.set(connectedKey(vendor), connected);
    this.onChange();
    return this.status(vendor);
  }
}

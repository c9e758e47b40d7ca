/** This device's address for push notifications. Browsers and the desktop host shell have none. */
export async function readPushToken(): Promise<string | null> {
  return null;
}

/** Ends push notifications on this device until the token is read again. */
export async function forgetPushToken(): Promise<void> {}

/** This device's address for push notifications. Browsers and the desktop host shell have none. */
export async function readPushToken(): Promise<string | null> {
  return null;
}

/** The system delivers none to the app until it reads its address again. */
export async function forgetPushToken(): Promise<void> {}

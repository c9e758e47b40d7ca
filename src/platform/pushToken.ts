/** This device's address for push notifications. Browsers and the desktop host shell have none. */
export async function readPushToken(): Promise<string | null> {
  return null;
}

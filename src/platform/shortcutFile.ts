/** Hands the phone's Shortcuts app the shortcut that opens quick ask. Only some phones have such an app. */
export async function offerQuickAskShortcut(_dialogTitle: string): Promise<void> {
  throw new Error('This device has no shortcuts');
}

/** The phone's own side of quick ask: the digital assistant that takes the screenshot. Only phone builds may have it. */
export type QuickAskModule = {
  /** Android: whether this app is the phone's digital assistant. */
  isAssistant?(): Promise<boolean>;
  /** Opens the system's settings, where the assistant is chosen. */
  openAssistantSettings?(): Promise<unknown>;
  /** Whether a token for this server is stored. */
  isConfigured?(serverUrl: string): Promise<boolean>;
  /** Stores the token in the phone's secure storage. */
  configure?(serverUrl: string, token: string): Promise<unknown>;
};

export function quickAskModule(): QuickAskModule | null {
  return null;
}

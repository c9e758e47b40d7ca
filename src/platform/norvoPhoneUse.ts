/**
 * The native module of the agent host embedded in some Android packages, and the events that it sends.
 * Browsers, the desktop and Node have neither.
 */
export type NorvoPhoneUseModule = {
  /** Parameters and answer are JSON texts; an empty answer means no result. */
  ownerRpc(method: string, params: string): Promise<string | null>;
  bootstrapOnDevice(): Promise<string>;
  getStatus(): Promise<string>;
  /** Older hosts lack it. */
  isLocalDaemonConnected?(): Promise<boolean>;
  startHost(): Promise<unknown>;
  startAccountBind(serverUrl: string, lifetimeSeconds: number): Promise<string>;
  configureModel(...values: LocalModelValues): Promise<unknown>;
  setOverlayEnabled(enabled: boolean): Promise<unknown>;
  revokePermissionsOnDevice(): Promise<string>;
  openConsole(): Promise<unknown>;
  openLocalFile?(path: string, mediaType: string): Promise<void>;
  saveLocalFileToDownloads?(path: string, mediaType: string): Promise<unknown>;
  shareLocalFile?(path: string, mediaType: string): Promise<void>;
};

/** The host alone knows what the four values mean. */
export type LocalModelValues = [first: unknown, second: unknown, third: unknown, fourth: unknown];

export function norvoPhoneUseModule(): NorvoPhoneUseModule | null {
  return null;
}

/** Returns the function that removes the listener. */
export function listenDeviceEvent(_name: string, _handler: (value: unknown) => void): () => void {
  return () => {};
}

/** The service that replaces the app's script bundle without a new package. Browsers and the desktop host shell have none. */
export type OtaService = {
  /** While it is off, every operation but `restart` may fail. */
  enabled: boolean;
  /** Null while the bundle runs that came with the package. */
  runningId: string | null;
  check(): Promise<{ isAvailable: boolean; manifest?: unknown }>;
  /** `isStaged` is false when there was nothing to download after all. */
  download(): Promise<{ isStaged: boolean; manifest?: unknown }>;
  /** Restarts the app with the bundle that was downloaded last. */
  restart(): Promise<void>;
  /** Sets a parameter that all later update requests carry, also after a restart. Null removes it. */
  setRequestParam(name: string, value: string | null): Promise<void>;
};

export const otaService: OtaService = {
  enabled: false,
  runningId: null,
  check: async () => ({ isAvailable: false }),
  download: async () => ({ isStaged: false }),
  restart: async () => {},
  setRequestParam: async () => {},
};

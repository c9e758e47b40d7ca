/** What is known of newer versions of the app. */

/** The server's answer about the installed phone app. */
export type NativeUpdateStatus = {
  available: boolean;
  updateUrl?: string;
  /** The app must not be used before it is updated. */
  force?: boolean;
  latestVersion?: string;
  minVersion?: string;
};

/** The state of the desktop host's updater. */
export type DesktopUpdateStatus = {
  available: boolean;
  version?: string;
  notes?: string;
  installBlocked?: unknown;
  applyFailure?: unknown;
  downloading?: boolean;
  /** 0 to 100. */
  progress?: number;
};

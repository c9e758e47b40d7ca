/** Which script bundle runs, and in which package of the app. A browser page and the desktop host's window know none of it. */
export type RunningBundle = {
  /** The bundle came with the package, and not as an update. */
  isEmbedded: boolean;
  updateId: string | null;
  /** Channel of the update service. */
  channel: string | null;
  runtimeVersion: string | null;
  packageVersion: string | null;
  packageBuild: string | null;
};

export const runningBundle: RunningBundle = {
  isEmbedded: false,
  updateId: null,
  channel: null,
  runtimeVersion: null,
  packageVersion: null,
  packageBuild: null,
};

/** How it stands with updates of the script bundle. It starts afresh with every launch. */
import { create } from 'zustand';

export type OtaState = {
  /** An update is downloaded and waits for a restart. */
  updateAvailable: boolean;
  /** The app must not be used before that restart. */
  mandatory: boolean;
  /** The app must not be used without an update that is still to be downloaded. */
  mandatoryPending: boolean;
  /** The publisher's words on the update. */
  message: string | null;
  checking: boolean;
  /** The last check ended early, so there may be an update that nobody knows of. */
  checkFailed: boolean;
  /** The id of the downloaded update. */
  downloadedId: string | null;
};

export const useOtaStore = create<OtaState>()(() => ({
  updateAvailable: false,
  mandatory: false,
  mandatoryPending: false,
  message: null,
  checking: false,
  checkFailed: false,
  downloadedId: null,
}));

/** What this window knows of the conversations' panes, and which requests about them are under way. */
import { storage } from '../store/storage';
import { sessionAuthority } from './paneScopes';
import { createPanePresentationAdmission } from './presentationAdmission';

export const paneAdmission = createPanePresentationAdmission((sessionId) =>
  JSON.stringify([
    storage.getState().profile.id || 'local',
    sessionAuthority(sessionId) || 'local',
    sessionId,
  ]),
);

/** The conversations whose pane was closed, by the user or by its host, and has not been opened since. */
export const dismissedPaneOwners = new Set<string>();

/** By conversation, the token of the newest request to its host to open or close the pane. */
export const paneOpenIntentWrites = new Map<string, symbol>();

/**
 * The panes that the user is opening. A report that they are closed is out of date until their host has received the
 * change.
 */
export const panesBeingOpened = new Set<string>();

/** Ends the work that was begun for another account, and connects as the one that is signed in now. */
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import type { SyncMembers } from './syncMembers';

export function watchIdentity(sync: Pick<SyncMembers, 'transcriptIdentityChanged'>): void {
  let accountEpoch = 0;
  apiSocket.bindIdentityEpoch(() => accountEpoch);
  apiSocket.bindPaneIdentityEpoch(() => accountEpoch);

  storage.subscribe((state, previous) => {
    if (state.profile === previous.profile && state.sessions === previous.sessions) return;
    const isOther = state.profile.id !== previous.profile.id;
    if (isOther) accountEpoch += 1;
    sync.transcriptIdentityChanged(previous, state);
    if (!isOther) return;
    apiSocket.identityChanged();
    apiSocket.connect();
  });
}

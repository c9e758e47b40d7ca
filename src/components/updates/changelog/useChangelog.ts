import { useState } from 'react';
import { getLastViewedVersion, getLatestVersion, setLastViewedVersion } from './changelog';

type Changelog = { hasUnread: boolean; latestVersion: number; markAsRead(): void };

/** Whether there are release notes that the user hasn't seen. The answer doesn't change while the caller is mounted. */
export function useChangelog(): Changelog {
  const [latestVersion] = useState(getLatestVersion);
  const [hasUnread, setHasUnread] = useState(() => isUnread(latestVersion));
  const markAsRead = () => {
    if (latestVersion <= 0) return;
    setLastViewedVersion(latestVersion);
    setHasUnread(false);
  };
  return { hasUnread, latestVersion, markAsRead };
}

function isUnread(latestVersion: number): boolean {
  const viewed = getLastViewedVersion();
  if (viewed > 0 || latestVersion <= 0) return latestVersion > viewed;
  // For a new user, existing notes are not news.
  setLastViewedVersion(latestVersion);
  return false;
}

/** What is known of newer versions of the app. */
import { isJsonObject } from '@/utils/json';

/** The server's answer about the installed phone app. */
export type NativeUpdateStatus = {
  available: boolean;
  updateUrl?: string;
  /** The app must not be used before it is updated. */
  force?: boolean;
  latestVersion?: string;
  minVersion?: string;
};

export function parseNativeUpdateResponse(body: unknown): NativeUpdateStatus {
  const answer = isJsonObject(body) ? body : {};
  const updateUrl = textOf(answer.update_url) || textOf(answer.updateUrl);
  const flags = [answer.available, answer.update_required];
  // Some servers send a link alone.
  const isOffered = flags.includes(true) || flags.every((flag) => flag === undefined);
  if (!updateUrl || !isOffered) return { available: false };
  return {
    available: true,
    updateUrl,
    force: answer.force === true,
    latestVersion: textOf(answer.latestVersion),
    minVersion: textOf(answer.minVersion),
  };
}

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

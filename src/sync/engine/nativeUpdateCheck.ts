/** Checks whether the server has a newer package of the Android app. Other platforms have none to install. */
import { publicFetch } from '@/net/publicFetch';
import { applicationId, platformName } from '@/platform/runningApp';
import { clientApp } from '@/track/clientApp';
import { storage } from '../store/storage';
import { parseNativeUpdateResponse } from '../store/updateStatus';

/** Resolves to false when the server didn't answer, so that the status is unknown. */
export async function checkNativeUpdate(serverUrl: string): Promise<boolean> {
  const packageName = applicationId();
  if (platformName() !== 'android' || !packageName) return true;
  const { applyNativeUpdateStatus } = storage.getState();
  try {
    const response = await publicFetch(`${serverUrl}/v1/version`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ platform: 'android', version: clientApp.version, app_id: packageName }),
    });
    if (response.ok) applyNativeUpdateStatus(parseNativeUpdateResponse(await response.json()));
    return response.ok;
  } catch {
    // Being offline is no way around an update that the app must not run without.
    if (!storage.getState().nativeUpdateStatus?.force) applyNativeUpdateStatus(null);
    return false;
  }
}

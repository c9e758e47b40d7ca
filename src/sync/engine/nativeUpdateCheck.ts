/** Asks the server whether there is a newer package of the Android app; elsewhere there is none to install. */
import { publicFetch } from '@/net/publicFetch';
import { applicationId, platformName } from '@/platform/runningApp';
import { clientApp } from '@/track/clientApp';
import { storage } from '../store/storage';
import { parseNativeUpdateResponse } from '../store/updateStatus';

/** Gives whether the server could be asked, or need not be. */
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

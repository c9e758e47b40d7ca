import { keepPlaceAcrossServerChange } from '@/components/shell/stack/keptPlace';
import { Modal } from '@/modal';
import { validateServerUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl, setServerUrl } from '@/sync/server/serverConfig';
import { failureText } from '@/utils/errorText';

let isChangeUntold = false;

/** Asks for another server address and stores it. */
export async function handleEditServerUrl(): Promise<void> {
  const current = getServerUrl();
  const answer = await Modal.prompt('Edit API Endpoint', 'Enter the server URL:', {
    defaultValue: current,
    confirmText: 'Save',
  });
  if (!answer || answer === current) return;
  const verdict = validateServerUrl(answer);
  if (!verdict.valid) return Modal.alert('Invalid URL', verdict.error || 'Please enter a valid URL');
  try {
    setServerUrl(answer);
  } catch (error) {
    // A web page stays with the server that it came from.
    return Modal.alert('Error', failureText(error));
  }
  isChangeUntold = true;
  keepPlaceAcrossServerChange('/dev');
}

/** A change of server builds the app anew, without the dialogs that were open: the menu tells of it once it is back. */
export function tellOfServerChange(): void {
  if (!isChangeUntold) return;
  isChangeUntold = false;
  Modal.alert('Success', 'Server URL updated. Please restart the app for changes to take effect.');
}

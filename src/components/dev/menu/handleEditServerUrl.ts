import { keepPlaceAcrossServerChange } from '@/components/navigation/keptPlace';
import { Modal } from '@/modal';
import { validateServerUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl, setServerUrl } from '@/sync/server/serverConfig';
import { failureText } from '@/utils/errorText';

let isNoticePending = false;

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
    // A web page always uses the server that it was loaded from.
    return Modal.alert('Error', failureText(error));
  }
  isNoticePending = true;
  keepPlaceAcrossServerChange('/dev');
}

/** A change of server remounts the app and closes its dialogs, so the menu shows this notice afterwards. */
export function showServerChangeNotice(): void {
  if (!isNoticePending) return;
  isNoticePending = false;
  Modal.alert('Success', 'Server URL updated. Please restart the app for changes to take effect.');
}

import { Modal } from '@/modal';
import { validateServerUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl, setServerUrl } from '@/sync/server/serverConfig';
import { failureText } from '@/utils/errorText';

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
  } catch (failure) {
    // A web page stays with the server that it came from.
    return Modal.alert('Error', failureText(failure));
  }
  Modal.alert('Success', 'Server URL updated. Please restart the app for changes to take effect.');
}

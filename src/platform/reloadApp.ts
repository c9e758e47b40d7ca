/** Starts the app anew, as a fresh launch would. */
export async function reloadApp(): Promise<void> {
  window.location.reload();
}

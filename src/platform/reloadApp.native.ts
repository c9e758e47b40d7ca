/** Restarts the app, as a fresh launch would. */
import { reloadAppAsync } from 'expo';

export async function reloadApp(): Promise<void> {
  await reloadAppAsync('The signed-in account changed');
}

export async function untilReloadable(): Promise<void> {}

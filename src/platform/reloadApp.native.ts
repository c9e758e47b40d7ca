/** Restarts the app, as a fresh launch would. */
import { reloadAppAsync } from 'expo';

export async function reloadApp(): Promise<void> {
  await reloadAppAsync('The signed-in account changed');
}

/** There is no history of addresses that a navigation could disturb. */
export function isAppReloading(): boolean {
  return false;
}

/** Nobody reloads the app by accident. */
export function askBeforeLeaving(_wouldLose: () => boolean): void {}

export async function untilReloadable(): Promise<void> {}

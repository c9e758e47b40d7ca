import { router } from 'expo-router';
import { remoteRoute } from './remoteEntry';

/** The machine whose screen the user has just asked for with a press in the app. */
let asked: string | null = null;

/** Opens the machine's screen and starts the remote control. Any other way there asks the user first. */
export function openRemoteControl(machineId: string, mode?: 'view'): void {
  asked = machineId;
  router.push(`${remoteRoute(machineId)}${mode ? `?mode=${mode}` : ''}`);
}

export function wasRemoteControlAsked(machineId: string): boolean {
  return asked === machineId;
}

/** Called once the screen is open, so that a later link to it can't rely on the same press. */
export function forgetAskedRemoteControl(): void {
  asked = null;
}

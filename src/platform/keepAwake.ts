/** Keeps the screen on and the app running until every tag is deactivated. Fails where the platform can't. */
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

export const activateKeepAwakeTag = (tag: string): Promise<void> => activateKeepAwakeAsync(tag);

export const deactivateKeepAwakeTag = (tag: string): Promise<void> => deactivateKeepAwake(tag);

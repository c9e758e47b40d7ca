import { ImpactFeedbackStyle, impactAsync, NotificationFeedbackType, notificationAsync } from 'expo-haptics';

// A device without the motor refuses the cue, and nobody can do anything about it.
const ignore = () => {};

export function hapticsError(): void {
  notificationAsync(NotificationFeedbackType.Error).catch(ignore);
}

export function hapticsLight(): void {
  impactAsync(ImpactFeedbackStyle.Light).catch(ignore);
}

import { ImpactFeedbackStyle, impactAsync, NotificationFeedbackType, notificationAsync } from 'expo-haptics';

// A device without a vibration motor rejects the call, which needs no handling.
const ignore = () => {};

export function hapticsError(): void {
  notificationAsync(NotificationFeedbackType.Error).catch(ignore);
}

export function hapticsLight(): void {
  impactAsync(ImpactFeedbackStyle.Light).catch(ignore);
}

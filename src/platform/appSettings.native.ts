/*
 * Opens the app's page in the system settings without awaiting the result.
 */
import { Linking } from 'react-native';

export const openAppSettings: (() => void) | null = () => void Linking.openSettings();

/*
 * Maps the system's camera permission to the three states of `CodeCamera`, with a view that reads
 * QR codes once access is granted. The hook asks by itself when it may, and reads the permission
 * again when the app becomes active.
 */
import { CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { openAppSettings } from './appSettings';
import { watchAppState } from './appState';
import type { CodeCamera } from './codeCamera';

export type { CodeCamera };

export function canScanCodes(): boolean {
  return true;
}

export function useCodeCamera(onCode: (text: string) => void): CodeCamera {
  const [permission, requestPermission, readPermission] = useCameraPermissions();
  // False while the permission is still null, so nothing is requested before the current answer is
  // known.
  const mayAsk = permission !== null && !permission.granted && permission.canAskAgain;

  useEffect(() => {
    if (mayAsk) void requestPermission();
  }, [mayAsk, requestPermission]);

  // The user may have allowed it in the settings.
  useEffect(() => watchAppState((active) => void (active && readPermission())), [readPermission]);

  // Null counts as askable, so no refusal shows while the permission loads.
  if (permission === null || mayAsk) return { access: 'askable', ask: () => void requestPermission() };
  if (!permission.granted) return { access: 'refused', openSettings: openAppSettings };
  return {
    access: 'granted',
    view: (
      <CameraView
        facing="back"
        barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
        onBarcodeScanned={({ data }) => onCode(data)}
        style={StyleSheet.absoluteFill}
      />
    ),
  };
}

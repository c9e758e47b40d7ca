import { CameraView, useCameraPermissions } from 'expo-camera';
import { useEffect } from 'react';
import { Linking, StyleSheet } from 'react-native';
import type { CodeCamera } from './codeCamera';

export type { CodeCamera };

export function canScanCodes(): boolean {
  return true;
}

export function useCodeCamera(onCode: (text: string) => void): CodeCamera {
  const [permission, requestPermission] = useCameraPermissions();
  const mayAsk = permission !== null && !permission.granted && permission.canAskAgain;

  useEffect(() => {
    if (mayAsk) void requestPermission();
  }, [mayAsk, requestPermission]);

  if (permission === null || mayAsk) return { access: 'askable', ask: () => void requestPermission() };
  if (!permission.granted) return { access: 'refused', openSettings: () => void Linking.openSettings() };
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

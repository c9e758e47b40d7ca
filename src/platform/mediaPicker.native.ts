import { getDocumentAsync } from 'expo-document-picker';
import { File as CachedFile } from 'expo-file-system';
import {
  getPendingResultAsync,
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { Platform } from 'react-native';
import { openKeyValueStore } from './keyValueStore';
import type { MediaPicker, PickedFile } from './mediaPicker';

export type { MediaPicker, PickedFile };

const store = openKeyValueStore('media-picker');
const OWNER_KEY = 'owner';

export const mediaPicker: MediaPicker = {
  pickImages: async (limit = 0) => {
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: 'images',
      allowsMultipleSelection: true,
      selectionLimit: limit,
      orderedSelection: true,
    }).finally(forgetOwner);
    return (assets ?? []).map(pickedPhoto);
  },
  pickFiles: async () => {
    const { assets } = await getDocumentAsync({ multiple: true, copyToCacheDirectory: true });
    return (assets ?? []).map(({ uri, name, mimeType, size }) => pickedCopy(uri, name, mimeType, size));
  },
  takePhoto: async () => {
    const { granted } = await requestCameraPermissionsAsync();
    if (!granted) return 'refused';
    const { assets } = await launchCameraAsync({ mediaTypes: 'images', quality: 0.8 }).finally(forgetOwner);
    return assets?.[0] ? pickedPhoto(assets[0]) : null;
  },
  lostPhotos:
    Platform.OS === 'android'
      ? {
          willBelongTo: (owner) => store.set(OWNER_KEY, owner),
          of: async (owner) => {
            if (store.getString(OWNER_KEY) !== owner) return [];
            const result = await getPendingResultAsync();
            if (!result || !('assets' in result)) return [];
            forgetOwner();
            return (result.assets ?? []).map(pickedPhoto);
          },
        }
      : null,
};

function forgetOwner(): void {
  store.delete(OWNER_KEY);
}

/** Browsers hand files over; phones don't. */
export function pickedFile(): PickedFile {
  throw new Error('Phones have no files of a browser');
}

function pickedPhoto({ uri, fileName, mimeType, fileSize }: ImagePickerAsset): PickedFile {
  return pickedCopy(uri, fileName ?? '', mimeType, fileSize);
}

/** The pickers put a copy into the app's cache, which has a size even where they report none. */
function pickedCopy(uri: string, name: string, mime: string | undefined, reported?: number): PickedFile {
  const copy = new CachedFile(uri);
  return { source: uri, name, mime, size: reported || copy.size, readBase64: () => copy.base64() };
}

/** Android may end the app while the camera is in front, and hands over the photo at the next start. */
import { expect, jest, test } from '@jest/globals';
import { Platform } from 'react-native';
import { mediaPicker } from '@/platform/mediaPicker';

const mockPhoto = { uri: 'file:///cache/photo.jpg', fileName: 'photo.jpg', fileSize: 3 };
const mockPending = [{ canceled: false, assets: [mockPhoto] }];
jest.mock('expo-image-picker', () => ({
  requestCameraPermissionsAsync: async () => ({ granted: true }),
  launchCameraAsync: () => new Promise(() => {}),
  getPendingResultAsync: async () => mockPending.shift() ?? null,
}));

(Platform.OS === 'android' ? test : test.skip)(
  'a photo reaches the conversation that it was taken for',
  async () => {
    mediaPicker.lostPhotos?.willBelongTo('a');
    void mediaPicker.takePhoto?.();
    expect(await mediaPicker.lostPhotos?.of('b')).toEqual([]);
    expect(await mediaPicker.lostPhotos?.of('a')).toMatchObject([
      { source: mockPhoto.uri, name: 'photo.jpg' },
    ]);
    expect(await mediaPicker.lostPhotos?.of('a')).toEqual([]);
  },
);

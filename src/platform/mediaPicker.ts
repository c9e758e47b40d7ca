/** The system's own pickers for photos and files, and its camera. Nothing chosen gives an empty list. */
import type { ImageSource } from './imageEncoder';

export type PickedFile = {
  source: ImageSource;
  /** Empty when the system gives none. */
  name: string;
  mime?: string;
  /** In bytes. Known before the file is read, since a long video would not fit into memory. */
  size: number;
  readBase64(): Promise<string>;
};

export type MediaPicker = {
  /** `limit` is what the system may enforce; not every one does. */
  pickImages(limit?: number): Promise<PickedFile[]>;
  pickFiles(): Promise<PickedFile[]>;
  /** Null where the app has no camera of its own. A phone's browser offers it among its images. */
  takePhoto: (() => Promise<PickedFile | 'refused' | null>) | null;
  /**
   * Android may end the app while its camera or its photo picker is in front. What the user chose there then waits for its
   * owner, such as a conversation, which was named before. Null where this can't happen.
   */
  lostPhotos: { willBelongTo(owner: string): void; of(owner: string): Promise<PickedFile[]> } | null;
};

export const mediaPicker: MediaPicker = {
  pickImages: async (limit) => (await chooseFiles('image/*', limit !== 1)).map(pickedFile),
  pickFiles: async () => (await chooseFiles()).map(pickedFile),
  takePhoto: null,
  lostPhotos: null,
};

/** A file that the browser handed over. */
export function pickedFile(file: File): PickedFile {
  return {
    source: file,
    name: file.name,
    mime: file.type || undefined,
    size: file.size,
    readBase64: () => readBase64(file),
  };
}

export function chooseFiles(accept = '', multiple = true): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input');
    Object.assign(input, { type: 'file', multiple, accept, hidden: true });
    const end = () => {
      input.remove();
      resolve(Array.from(input.files ?? []));
    };
    input.addEventListener('change', end);
    input.addEventListener('cancel', end);
    // Safari forgets an input that stands outside the document.
    document.body.append(input);
    input.click();
  });
}

/** Uses the browser's encoder, because our own would block the page. */
function readBase64(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => {
      const address = String(reader.result);
      resolve(address.slice(address.indexOf(',') + 1));
    };
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

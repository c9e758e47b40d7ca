/**
 * Does nothing on native platforms, which have no document to listen to.
 */
export function useGalleryKeyboard(): void {}

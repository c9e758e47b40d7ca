/** An image that travels inside the message itself, for models that can see. */
export type ComposerImage = {
  /** Shows the image. */
  uri: string;
  media_type: string;
  /** The bytes in Base64. */
  data: string;
  name?: string;
  /** The same as that of the paired attachment. */
  id?: string;
};

/** In pixels; a larger image is scaled down. */
export const MAX_IMAGE_DIMENSION = 1024;
export const IMAGE_JPEG_QUALITY = 0.8;
/** The length of the Base64 text. */
export const MAX_IMAGE_BASE64_SIZE = 5 * 1024 * 1024;
export const MAX_IMAGES_PER_MESSAGE = 20;

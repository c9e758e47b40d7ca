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

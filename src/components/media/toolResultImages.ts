/** Finds the image in the result of a tool. */
import { z } from 'zod';
import { parseJson } from '@/utils/json';
import { optionalText } from '@/utils/lenient';
import { rememberEach } from '@/utils/remember';
import { imageDataUri } from './imageSources';

const ToolResultImageSchema = z.looseObject({
  type: optionalText,
  image_url: optionalText,
  /** The path of a file in the session. */
  image_path: optionalText,
  images: z.array(z.unknown()).optional().catch(undefined),
});

const InlineImageSchema = z.object({
  type: z.literal('base64'),
  media_type: optionalText,
  data: z.string().min(1),
});

export type ToolResultImage = z.infer<typeof ToolResultImageSchema>;

/** Null for a result of another type, and for one without an image. */
export function parseToolResultImage(result: unknown, types: readonly string[]): ToolResultImage | null {
  const image = readToolResultImage(result);
  return image?.type !== undefined && types.includes(image.type) ? image : null;
}

/** Like `parseToolResultImage`, for results of any type. */
export function readToolResultImage(result: unknown): ToolResultImage | null {
  const { data } = ToolResultImageSchema.safeParse(typeof result === 'string' ? parseJson(result) : result);
  return data && (data.image_url || data.image_path || data.images?.length) ? data : null;
}

/** The address of an image that needs nothing from the session's machine. Cached, since it may be megabytes long. */
export const immediateImageUri = rememberEach(({ images, image_url }: ToolResultImage): string | null => {
  const { data: inline } = InlineImageSchema.safeParse(images?.[0]);
  return inline ? imageDataUri(inline.data, inline.media_type) : image_url || null;
});

/** A text such as "1280 x 800". Empty when the result doesn't contain the size of its screen. */
export function screenSizeText({ screen_size, width, height }: ToolResultImage): string {
  const [wide, high]: unknown[] = Array.isArray(screen_size) ? screen_size : [width, height];
  return Number(wide) > 0 && Number(high) > 0 ? `${wide} x ${high}` : '';
}

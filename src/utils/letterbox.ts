export type Size = { width: number; height: number };
export type Rect = Size & { x: number; y: number };

/** The content as a whole, as large as it fits into the frame and in its middle. Null while either has no size. */
export function letterboxRect(frame: Size, content: Size): Rect | null {
  if (!(frame.width > 0 && frame.height > 0 && content.width > 0 && content.height > 0)) return null;
  const scale = Math.min(frame.width / content.width, frame.height / content.height);
  const width = content.width * scale;
  const height = content.height * scale;
  return { x: (frame.width - width) / 2, y: (frame.height - height) / 2, width, height };
}

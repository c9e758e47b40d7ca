/** A canvas that shows the pictures of a page. */
import { letterboxRect, type Size } from '@/utils/letterbox';

/** Null while the element has no layout. */
export function measureScreencastCanvasViewport(element: HTMLElement): Size | null {
  const { width, height } = cssSize(element);
  return width > 0 && height > 0 ? { width: Math.round(width), height: Math.round(height) } : null;
}

/**
 * Returns a function that draws a picture. Its promise resolves when the picture is on the canvas, and rejects for an
 * invalid one.
 */
export function canvasImageSurface(canvas: HTMLCanvasElement): (source: string) => Promise<void> {
  const image = new Image();
  return async (source) => {
    image.src = source;
    await image.decode();
    const { width, height } = cssSize(canvas);
    const ratio = window.devicePixelRatio || 1;
    const backing = {
      width: Math.max(1, Math.round(width * ratio)),
      height: Math.max(1, Math.round(height * ratio)),
    };
    // Assigning even the same width would clear the canvas and allocate it again.
    if (canvas.width !== backing.width) canvas.width = backing.width;
    if (canvas.height !== backing.height) canvas.height = backing.height;
    const context = canvas.getContext('2d');
    const place = letterboxRect(backing, { width: image.naturalWidth, height: image.naturalHeight });
    context?.clearRect(0, 0, backing.width, backing.height);
    if (place) context?.drawImage(image, place.x, place.y, place.width, place.height);
  };
}

/** The size on screen, including transforms, or the layout's size when that is 0. */
function cssSize(element: HTMLElement): Size {
  const { width, height } = element.getBoundingClientRect();
  return { width: width || element.clientWidth, height: height || element.clientHeight };
}

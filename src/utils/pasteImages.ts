/** Sorts out the files of a paste. For one copied picture the clipboard may hold several, under names that it made up. */
import { isTauri, isWindowsOS } from './tauri';

type PastedFile = Pick<File, 'name' | 'type' | 'size' | 'lastModified'>;

/**
 * The two lists of a paste that may name the same files. Just these members are needed, so plain
 * objects will do as well as a `DataTransfer`.
 */
type ClipboardFiles<Pasted> = {
  files: ArrayLike<Pasted>;
  items: ArrayLike<{ kind: string; getAsFile(): Pasted | null }>;
};

/**
 * Matches the whole name: `image.png` and a bare `clipboard` count as made up, `image-2.png`
 * doesn't.
 */
const MADE_UP_NAME = /^(?:image|clipboard)(?:\.(?:png|jpe?g|tiff?|bmp|gif|webp|heic))?$/i;
const IMAGE_FILE_NAME = /\.(?:png|jpe?g|tiff?|bmp|gif|webp|heic)$/i;

export function isSyntheticClipboardImageName(name: string | null | undefined): boolean {
  // Cuts off directories with either separator, so `C:\Temp\Image.PNG` is judged as `Image.PNG`.
  const last = name?.trim().split(/[\\/]/).at(-1) ?? '';
  return !name?.trim() || MADE_UP_NAME.test(last);
}

export function filesFromPaste<Pasted extends PastedFile = File>({
  files,
  items,
}: ClipboardFiles<Pasted>): Pasted[] {
  // An item of another kind, such as text, becomes null here and is skipped below.
  const ofItems = Array.from(items, (item) => (item.kind === 'file' ? item.getAsFile() : null));
  const pasted: Pasted[] = [];
  for (const file of [...Array.from(files), ...ofItems]) {
    // The lists hold distinct objects for one file, so identity wouldn't find the duplicates; the
    // fields are compared instead.
    if (file && !pasted.some((other) => isSameFile(other, file))) pasted.push(file);
  }

  // The name also decides, for an image that comes without a usable type.
  const images = pasted.filter(({ type, name }) => type.startsWith('image/') || IMAGE_FILE_NAME.test(name));
  const renditions = images.filter(({ name }) => isSyntheticClipboardImageName(name));
  // At least one image has a name of its own, so the made-up ones are taken for copies of it:
  // `photo.jpg` and `image.png` leave `photo.jpg`. Files that aren't images stay.
  if (renditions.length < images.length) return pasted.filter((file) => !renditions.includes(file));
  // From here on every image has a made-up name. With one or none there is nothing to choose.
  if (renditions.length < 2) return pasted;
  const isPng = ({ type, name }: Pasted) => /^image\/png$/i.test(type) || /\.png$/i.test(name);
  const best = renditions.find(isPng) ?? renditions[0];
  // Filtering the full list, rather than returning `best`, keeps the other files and their order:
  // `image.tiff`, `image.png`, `notes.txt` leave the last two.
  return pasted.filter((file) => file === best || !renditions.includes(file));
}

function isSameFile(one: PastedFile, other: PastedFile): boolean {
  return (
    one.name === other.name &&
    one.type === other.type &&
    one.size === other.size &&
    one.lastModified === other.lastModified
  );
}

/** On Windows the paste event in the desktop host may announce an image without containing it. */
export function shouldReadWindowsClipboardImage({ types }: { types: readonly string[] }): boolean {
  if (!isTauri() || !isWindowsOS()) return false;
  const hasImage = types.some((type) => type.startsWith('image/'));
  // `Files` without plain text is taken as a hint of an image, even if no image type is listed.
  return hasImage || (types.includes('Files') && !types.includes('text/plain'));
}

export async function readWindowsClipboardImages(): Promise<File[]> {
  if (!isTauri() || !isWindowsOS()) return [];
  try {
    const images: File[] = [];
    for (const item of await navigator.clipboard.read()) {
      // One item may offer a picture in several formats; taking the first gives one file for each
      // item.
      const type = item.types.find((candidate) => candidate.startsWith('image/'));
      if (!type) continue;
      const extension = type.slice('image/'.length) || 'png';
      images.push(new File([await item.getType(type)], `clipboard.${extension}`, { type }));
    }
    return images;
  } catch {
    // Refused, or nothing there to read.
    return [];
  }
}

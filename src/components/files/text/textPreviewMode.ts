/** Decides whether a text shows formatted. On phones that is slow, above all for very long lines and paragraphs. */
import { fileExtension } from '@/utils/filePreview';

export const MARKDOWN_PREVIEW_MAX_UNITS = 65_536;

const LINE_MAX_UNITS = 2000;
const PARAGRAPH_MAX_LINES = 100;
const PARAGRAPH_MAX_UNITS = 8000;

export function isMarkdownPath(path: string): boolean {
  return ['md', 'markdown', 'mdown'].includes(fileExtension(path));
}

export function textPreviewMode(path: string, text: string): 'markdown' | 'source' {
  if (!isMarkdownPath(path) || text.length > MARKDOWN_PREVIEW_MAX_UNITS) return 'source';
  let lines = 0;
  let units = 0;
  for (const line of text.split('\n')) {
    const isBlank = line.trim() === '';
    lines = isBlank ? 0 : lines + 1;
    units = isBlank ? 0 : units + line.length;
    if (line.length > LINE_MAX_UNITS || lines > PARAGRAPH_MAX_LINES || units > PARAGRAPH_MAX_UNITS) {
      return 'source';
    }
  }
  return 'markdown';
}

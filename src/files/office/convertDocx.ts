/** Converts a text document with a library of some size. */
import mammoth from 'mammoth/mammoth.browser.min.js';

/** What the page shows. A script may put it there. */
export type DocxBody = { body: string; script?: string };

export async function convertDocx(archive: Uint8Array): Promise<DocxBody> {
  const { value } = await mammoth.convertToHtml({ arrayBuffer: archive.buffer });
  return { body: `<article>${withSafeLinks(value)}</article>` };
}

/** The library escapes all texts, but keeps whatever address a link has. */
export function withSafeLinks(html: string): string {
  return html.replace(/(<a\b[^>]*?) href="(?!https?:\/\/|#)[^"]*"/gi, '$1');
}

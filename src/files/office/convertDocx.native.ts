/*
 * Returns an empty article and a script that fills it inside the page. The script joins three
 * parts in the order they need: the library, the archive as Base64, and the conversion steps.
 */
import { encodeBase64 } from '@/encryption/base64';
import { readLargeText } from '@/platform/largeText';
import type { DocxBody } from './convertDocx';
import { OFFICE_PAGE_FAILED } from './officePage';

/** A phone's web view has a process of its own, so the page can convert the document itself. */
export async function convertDocx(archive: Uint8Array): Promise<DocxBody> {
  return {
    body: '<article></article>',
    script: `${await readLargeText('mammoth')}
const archive = Uint8Array.from(atob('${encodeBase64(archive)}'), (letter) => letter.charCodeAt(0));
${SHOW}`,
  };
}

/**
 * Backslashes are doubled because this is a template string; the page receives single ones. If the
 * conversion fails, the parent gets a message.
 */
const SHOW = `
mammoth.convertToHtml({ arrayBuffer: archive.buffer }).then(({ value }) => {
  const article = document.querySelector('article');
  article.innerHTML = value;
  // The library escapes all texts, but keeps whatever address a link has.
  for (const link of article.querySelectorAll('a[href]')) {
    if (!/^(https?:\\/\\/|#)/i.test(link.getAttribute('href'))) link.removeAttribute('href');
  }
}).catch(() => parent.postMessage('${OFFICE_PAGE_FAILED}', '*'));
`;

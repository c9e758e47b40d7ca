/** A text document as HTML: its words, lists, tables and pictures, without its page layout. */
import { zipSync } from 'fflate';
import { convertDocx, type DocxBody } from './convertDocx';
import type { OfficePackage } from './officePackage';

export const DOCX_STYLE = `
body { display: flex; justify-content: center; padding: 16px; }
article { box-sizing: border-box; width: 100%; max-width: 820px; min-height: calc(100vh - 32px); padding: clamp(20px, 7vw, 72px);
  background: #fff; box-shadow: 0 1px 4px rgb(0 0 0 / 25%); }
article > :first-child { margin-top: 0; }
h1, h2, h3, h4 { margin: 1.2em 0 0.4em; line-height: 1.25; }
p { margin: 0 0 0.7em; }
img { max-width: 100%; height: auto; }
table { width: 100%; margin: 0 0 1em; border-collapse: collapse; }
td, th { padding: 6px 10px; border: 1px solid #c9c9ce; text-align: left; vertical-align: top; }
td p:last-child, th p:last-child { margin-bottom: 0; }
`;

export async function docxBody(document: OfficePackage): Promise<DocxBody> {
  // The library unpacks without a limit, so it gets the parts that were already unpacked within ours.
  const parts = document.paths.map((path) => [path, document.bytes(path) ?? new Uint8Array()] as const);
  return convertDocx(zipSync(Object.fromEntries(parts), { level: 0 }));
}

/** The document in which a page of the user's own is shown. */
import { scriptJson } from '@/utils/scriptJson';

export const USER_PAGE_CSP =
  "default-src 'none'; script-src 'unsafe-inline'; style-src 'unsafe-inline'; img-src data: blob:; font-src data:; " +
  "connect-src 'none'; form-action 'none'; base-uri 'none'";

/**
 * Puts the policy and the bridge before all that the page holds, where no comment of it can hide them. The page calls
 * `norvo.call(method, params)`; an answer comes back as a message event.
 */
export function buildUserPageDocument(html: string, nonce: string): string {
  return `<meta http-equiv="Content-Security-Policy" content="${USER_PAGE_CSP}"><script>(() => {
  document.currentScript.remove();
  const app = parent;
  const call = (method, params) =>
    new Promise((resolve, reject) => {
      const id = Math.random().toString(36).slice(2) + Date.now().toString(36);
      const onMessage = ({ data }) => {
        let reply = data;
        try {
          if (typeof data === 'string') reply = JSON.parse(data);
        } catch {}
        if (reply?.__norvoReply !== true || reply.id !== id) return;
        removeEventListener('message', onMessage);
        if (reply.success === false) reject(new Error(reply.error || 'failed'));
        else resolve(reply.data);
      };
      addEventListener('message', onMessage);
      app.postMessage({ __norvo: true, id, nonce: ${scriptJson(nonce)}, method, params: params || {} }, '*');
    });
  window.norvo = { call };
  addEventListener('click', (event) => event.target.closest?.('a[href]') && event.preventDefault(), true);
})()</script>${html}`;
}

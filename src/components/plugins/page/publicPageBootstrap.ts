/**
 * The script that runs before an approved document. It offers the app a port, proves on it that the document is alive,
 * and forwards the document's requests. It is written as a string, since phones keep no source of functions.
 */
import { scriptJson } from '@/utils/scriptJson';

export function publicPageBootstrap(ticket: string, sessionId: string): string {
  return `<!doctype html><script>(() => {
  'use strict';
  const control = new MessageChannel();
  const api = new MessageChannel();
  parent.postMessage({ __norvoBootstrap: ${scriptJson(ticket)} }, '*', [control.port2]);
  document.currentScript.remove();

  let loaded = false;
  let departed = false;
  control.port1.onmessage = ({ data }) => {
    if (departed || !data) return;
    if (data.probe) control.port1.postMessage({ probe: data.probe, loaded });
    if (data.activate && loaded)
      postMessage({ __norvoPublicPort: true, sessionId: ${scriptJson(sessionId)} }, '*', [api.port2]);
    if (data.reply) api.port1.postMessage(data.reply);
  };
  api.port1.onmessage = ({ data }) => {
    if (!departed) control.port1.postMessage({ request: data });
  };
  addEventListener('load', () => {
    loaded = true;
    control.port1.postMessage({ loaded });
  }, { once: true });
  addEventListener('pagehide', () => {
    departed = true;
    control.port1.postMessage({ departed });
    control.port1.close();
    api.port1.close();
  }, { once: true });
})()</script>`;
}

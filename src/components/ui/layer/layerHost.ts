/** The element over the page in which browsers draw the app's layers, the newest last. */
import { letChildrenMoveOut } from './layerMotion';

export const PORTAL_HOST_ID = 'norvo-portal-host';

/** Below the caption buttons of the desktop window: it can be closed whatever lies over the page. */
const ABOVE_PAGE = 9999;

let host: HTMLElement | null = null;

export function layerHost(): HTMLElement {
  host ??= createHost();
  return host;
}

function createHost(): HTMLElement {
  const element = document.createElement('div');
  element.id = PORTAL_HOST_ID;
  element.style.position = 'relative';
  element.style.zIndex = String(ABOVE_PAGE);
  letChildrenMoveOut(element);
  return document.body.appendChild(element);
}

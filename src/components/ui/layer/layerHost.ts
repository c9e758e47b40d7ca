/** The element above the page that contains the app's layers in browsers, the newest last. */
import './doubleClicks';
import { letChildrenMoveOut } from './layerMotion';

export const PORTAL_HOST_ID = 'norvo-portal-host';

/** Lies below the caption buttons of the desktop window, which can therefore always be closed. */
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

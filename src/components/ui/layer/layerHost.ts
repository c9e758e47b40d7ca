/** The element above the page that contains the app's layers in browsers, the newest last. */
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
  dropClicksOnClosedLayers(element);
  return document.body.appendChild(element);
}

/**
 * The second click of a double click on a dialog's button would otherwise press whatever lies beneath the
 * closed dialog.
 */
function dropClicksOnClosedLayers(host: HTMLElement): void {
  let clicked: HTMLElement | undefined;
  const handleClick = (event: MouseEvent) => {
    const { target, detail: clicksInARow } = event;
    if (clicksInARow < 2) {
      const layers = [...host.children].filter((layer) => layer instanceof HTMLElement);
      clicked = layers.find((layer) => target instanceof Node && layer.contains(target));
    } else if (clicked && (clicked.inert || !clicked.isConnected)) {
      event.stopPropagation();
      event.preventDefault();
    }
  };
  document.addEventListener('click', handleClick, { capture: true });
}

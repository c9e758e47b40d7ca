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
  dropClicksOnClosedLayers(element);
  return document.body.appendChild(element);
}

/** The second click of a double click on a dialog's button would otherwise press whatever lay below the dialog. */
function dropClicksOnClosedLayers(host: HTMLElement): void {
  let clicked: HTMLElement | undefined;
  const hearClick = (event: MouseEvent) => {
    const { target, detail: clicksInARow } = event;
    if (clicksInARow < 2) {
      const layers = [...host.children].filter((layer) => layer instanceof HTMLElement);
      clicked = layers.find((layer) => target instanceof Node && layer.contains(target));
    } else if (clicked && (clicked.inert || !clicked.isConnected)) {
      event.stopPropagation();
      event.preventDefault();
    }
  };
  document.addEventListener('click', hearClick, { capture: true });
}

/** The element above the page that contains the app's layers in browsers, the newest last. */
import { letChildrenMoveOut } from './layerMotion';

export const PORTAL_HOST_ID = 'norvo-portal-host';

/** Lies below the caption buttons of the desktop window, which can therefore always be closed. */
const ABOVE_PAGE = 9999;

const DOUBLE_TAP_MS = 500;
/** In points. */
const SAME_PLACE = 24;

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
  dropClicksOnOtherLayers(element);
  return document.body.appendChild(element);
}

/**
 * The first click of a double click may open or close a dialog. The second would then press what lies beneath it, or
 * close it by its backdrop at once.
 */
function dropClicksOnOtherLayers(host: HTMLElement): void {
  // Undefined before the first click with a layer, which was on the page.
  let last: (Press & { layer?: Element }) | undefined;
  const handleClick = (event: MouseEvent) => {
    const { target, clientX: x, clientY: y, timeStamp: at } = event;
    const isRepeated = event.detail > 1 || (isTap(event) && !!last && isDoubleTap(last, { x, y, at }));
    const layer = [...host.children].find((layer) => target instanceof Node && layer.contains(target));
    if (isRepeated && layer !== last?.layer) {
      last = { ...last, x, y, at };
      event.stopPropagation();
      event.preventDefault();
      return;
    }
    last = { layer, x, y, at };
  };
  document.addEventListener('click', handleClick, { capture: true });
}

type Press = { x: number; y: number; at: number };

/** Browsers count the clicks of a mouse well, but stop counting a finger's after a third of a second. */
const isTap = (event: MouseEvent) => event instanceof PointerEvent && event.pointerType === 'touch';

const isDoubleTap = (first: Press, next: Press) =>
  next.at - first.at < DOUBLE_TAP_MS && Math.hypot(next.x - first.x, next.y - first.y) < SAME_PLACE;

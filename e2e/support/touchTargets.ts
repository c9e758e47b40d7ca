import type { Page } from 'playwright-core';

const CONTROLS =
  'button, a[href], input, textarea, [role=button], [role=link], [role=tab], [role=radio], [role=checkbox], [role=menuitem], [role=option]';

/** Finds the controls on a phone's page that respond to touches on less than 44 px in either direction. */
export function smallTargets(page: Page): Promise<string[]> {
  return page.evaluate((selector) => {
    const WANTED = 44;
    const TOLERANCE = 1.5;

    const middle = (element: Element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      return { x: left + width / 2, y: top + height / 2 };
    };
    /** Whether the control receives a press at this distance from its centre. */
    const takes = (control: Element, across = 0, down = 0) => {
      const { x, y } = middle(control);
      return control.contains(document.elementFromPoint(x + across, y + down));
    };
    const extent = (control: Element, across: number, down: number) => {
      const half = (WANTED - TOLERANCE) / 2;
      if (takes(control, -half * across, -half * down) && takes(control, half * across, half * down))
        return WANTED;
      const reach = (sign: number) => {
        let far = 0;
        while (far < WANTED && takes(control, sign * far * across, sign * far * down)) far += 0.5;
        return far;
      };
      return Math.min(WANTED, reach(-1) + reach(1));
    };
    const isLarge = (control: Element) =>
      Math.min(extent(control, 1, 0), extent(control, 0, 1)) >= WANTED - TOLERANCE;
    const scrollTo = (control: Element) => {
      for (let view = control.parentElement; view; view = view.parentElement) {
        const { overflowX, overflowY } = getComputedStyle(view);
        if (/auto|scroll/.test(overflowX)) view.scrollLeft += middle(control).x - middle(view).x;
        if (/auto|scroll/.test(overflowY)) view.scrollTop += middle(control).y - middle(view).y;
      }
    };

    const found: string[] = [];
    /** Buttons of the same kind in a list are checked only once, since scrolling to each would take long. */
    const large = new Set<string>();
    for (const control of document.querySelectorAll<HTMLElement>(selector)) {
      const isOff = control.matches(':disabled, [aria-disabled=true]');
      if (isOff || !control.checkVisibility({ visibilityProperty: true }) || isLarge(control)) continue;
      // A link within text has the height of its line.
      if (getComputedStyle(control).display === 'inline') continue;
      const { width, height } = control.getBoundingClientRect();
      const kind = `${control.className} ${width} ${height}`;
      if (large.has(kind)) continue;
      scrollTo(control);
      // Ignores controls that another screen covers.
      if (!takes(control)) continue;
      if (isLarge(control)) {
        large.add(kind);
        continue;
      }
      const name = control.getAttribute('aria-label') ?? control.textContent.slice(0, 40);
      found.push(
        `${control.dataset.testid ?? control.tagName} "${name}" (${Math.round(width)}×${Math.round(height)}) takes ` +
          `a finger's press on ${extent(control, 1, 0)}×${extent(control, 0, 1)}`,
      );
    }
    return found;
  }, CONTROLS);
}

/** Scripts that run in a page that is shown as a live picture. */

/** Returns the selected text. A password can't be copied. */
export const SELECTED_TEXT = `(() => {
  let view = window;
  try {
    while (view.document.activeElement.contentWindow.document) view = view.document.activeElement.contentWindow;
  } catch {}
  return view.document.activeElement?.type === 'password' ? '' : String(view.getSelection());
})()`;

/**
 * A browser draws the list of a `<select>` in a window of its own, which no picture of the page contains. This script
 * has it drawn within the page, while the user chooses.
 */
export const VISIBLE_SELECTS = `(() => {
  if (!CSS.supports('appearance', 'base-select')) return;
  const list = new CSSStyleSheet();
  list.replaceSync('::picker(select) { appearance: base-select }');
  const open = (event) => {
    const [select] = event.composedPath();
    if (!(select instanceof HTMLSelectElement) || select.multiple || select.size > 1) return;
    if (select.style.appearance === 'base-select') return;
    const root = select.getRootNode();
    if (!root.adoptedStyleSheets.includes(list)) root.adoptedStyleSheets.push(list);
    select.style.appearance = 'base-select';
    select.addEventListener('focusout', function leave({ relatedTarget }) {
      if (select.contains(relatedTarget)) return;
      select.removeEventListener('focusout', leave);
      select.style.removeProperty('appearance');
    });
  };
  addEventListener('mousedown', open, true);
  addEventListener('keydown', open, true);
})()`;

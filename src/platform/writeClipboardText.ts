/** Resolves with whether the system's clipboard has the text now, or rejects with the browser's reason. */
export async function writeClipboardText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch (error) {
    if (copyByCommand(text)) return true;
    // Pages over plain HTTP have no `navigator.clipboard`.
    if (navigator.clipboard) throw error;
    return false;
  }
}

/** Selects the text without focusing it, since an open dialog would take the focus back before anything is copied. */
function copyByCommand(text: string): boolean {
  const selection = getSelection();
  if (!selection) return false;
  const { activeElement: field } = document;
  const caret = field instanceof HTMLTextAreaElement && ([field.selectionStart, field.selectionEnd] as const);
  const previous = Array.from({ length: selection.rangeCount }, (_range, index) =>
    selection.getRangeAt(index),
  );
  const element = document.createElement('span');
  element.textContent = text;
  element.style.cssText = 'position: fixed; opacity: 0; user-select: text; -webkit-user-select: text';
  document.body.append(element);
  selection.selectAllChildren(element);

  let isCopied = false;
  const copy = (event: ClipboardEvent) => {
    event.stopImmediatePropagation();
    event.preventDefault();
    event.clipboardData?.setData('text/plain', text);
    isCopied = true;
  };
  window.addEventListener('copy', copy, { capture: true });
  document.execCommand('copy');
  window.removeEventListener('copy', copy, { capture: true });

  element.remove();
  selection.removeAllRanges();
  for (const range of previous) selection.addRange(range);
  // A field keeps the focus without its caret, and would take no more letters.
  if (caret) field.setSelectionRange(...caret);
  return isCopied;
}

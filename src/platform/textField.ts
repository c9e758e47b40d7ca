/** What multi-line text inputs report and do beyond React Native's component. */
import type { RefObject } from 'react';
import type { TextInput, TextInputChangeEvent, TextInputKeyPressEvent } from 'react-native';

export type TextSelection = { start: number; end: number };

type TextPlacement = {
  /** Pass this to the input. */
  selection?: TextSelection;
  /** Replaces text and selection in one step. Returns whether the input has reported the text as a change. */
  place: (text: string, selection: TextSelection) => boolean;
};

/** Null where only the next selection event reports the selection. */
export function selectionAfterChange({ target }: TextInputChangeEvent): TextSelection | null {
  const field: unknown = target;
  if (!(field instanceof HTMLTextAreaElement)) return null;
  return { start: field.selectionStart, end: field.selectionEnd };
}

/**
 * Whether the key belongs to an input method, as when Enter accepts a Chinese word. In Safari only the key code shows
 * this.
 */
export function isComposingKey({ nativeEvent }: TextInputKeyPressEvent): boolean {
  const key: unknown = nativeEvent;
  return key instanceof KeyboardEvent && (key.isComposing || key.keyCode === 229);
}

export function focusAtEnd(input: TextInput | null): void {
  input?.focus();
  placeCaretAtEnd(input);
}

/** A browser would leave the caret before a text that stood there from the start. */
export function placeCaretAtEnd(input: TextInput | null): void {
  const field: unknown = input;
  if (field instanceof HTMLTextAreaElement) field.setSelectionRange(field.value.length, field.value.length);
}

/** Null where only selection events report it. */
export function selectionOf(input: TextInput): TextSelection | null {
  const field: unknown = input;
  if (!isTextField(field) || field.selectionStart === null || field.selectionEnd === null) return null;
  return { start: field.selectionStart, end: field.selectionEnd };
}

export function focusAtSelection(input: TextInput, selection: TextSelection | null): void {
  const field: unknown = input;
  if (!isTextField(field)) return;
  // Keeps the scroll position.
  field.focus({ preventScroll: true });
  if (selection) field.setSelectionRange(selection.start, selection.end);
}

function isTextField(field: unknown): field is HTMLInputElement | HTMLTextAreaElement {
  return field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
}

export function useTextPlacement(input: RefObject<TextInput | null>): TextPlacement {
  return {
    place: (text, { start, end }) => {
      const field: unknown = input.current;
      if (!(field instanceof HTMLTextAreaElement)) return false;
      const isTyped = typeInto(field, text);
      if (!isTyped) field.value = text;
      field.setSelectionRange(start, end);
      return isTyped;
    },
  };
}

/** Changes the text as typing would, so that the browser can undo it. Only the focused input can do that. */
function typeInto(field: HTMLTextAreaElement, text: string): boolean {
  const old = field.value;
  if (document.activeElement !== field || old === text) return false;
  const shortest = Math.min(old.length, text.length);
  let start = 0;
  while (start < shortest && old[start] === text[start]) start++;
  let rest = 0;
  while (rest < shortest - start && old.at(-1 - rest) === text.at(-1 - rest)) rest++;
  field.setSelectionRange(start, old.length - rest);
  const added = text.slice(start, text.length - rest);
  return document.execCommand(added ? 'insertText' : 'delete', false, added) && field.value === text;
}

/** Keyboard and pointer handling for a page that opens over its conversation, in browsers. */

import { useNavigation } from 'expo-router';
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';
import type { View } from 'react-native';
import { NAV_ROUTE_KINDS } from '@/components/navigation/navRouteKinds';
import { holdFocus } from '@/components/ui/layer/layerFocus';
import { bringIn } from '@/components/ui/layer/layerMotion';
import { isDismissKey } from '@/components/ui/sheet/sheetRules';
import { viewElement } from '@/platform/viewElement';

export type NavSheetKeysOptions = {
  frame: RefObject<View | null>;
  /** Whether its route is in front and the frame is more than an ordinary screen. */
  active: boolean;
  /** Whether it is a panel with another page over it. */
  isBehind: boolean;
  /** Whether it keeps the keyboard focus inside. */
  isModal: boolean;
  /** Whether the screen beneath stays usable beside it. */
  passThrough: boolean;
  onBack: () => void;
};

export function useNavSheetKeys({
  frame,
  active,
  isBehind,
  isModal,
  passThrough,
  onBack,
}: NavSheetKeysOptions): void {
  const back = useEffectEvent(onBack);
  const navigation = useNavigation();

  useLayoutEffect(() => {
    const element = viewElement(frame.current);
    if (!element || !active || !isModal) return;
    bringIn(element);
    // The router handles the browser's Back itself.
    return holdFocus(element, { requestClose: () => back(), followsHistory: false });
  }, [frame, active, isModal]);

  useLayoutEffect(() => {
    const element = viewElement(frame.current);
    if (!element || !passThrough) return;
    const onKey = (event: KeyboardEvent) => {
      if (event.defaultPrevented || event.isComposing || !isDismissKey(event)) return;
      // In an input, these keys move the cursor or end a search.
      if (isEditable(event.target)) return;
      event.preventDefault();
      back();
    };
    element.addEventListener('keydown', onKey);
    const returnFocus = takeFocus(element);
    return () => {
      element.removeEventListener('keydown', onKey);
      returnFocus();
    };
  }, [frame, passThrough]);

  useEffect(() => {
    const element = viewElement(frame.current);
    const inFront = navigation.getState()?.routes.at(-1);
    // A sheet leaves the panel visible, and keeps the focus inside by itself.
    if (element && isBehind && NAV_ROUTE_KINDS.get(inFront?.name ?? '') === 'panel') return shelve(element);
  }, [frame, isBehind, navigation]);

  useLayoutEffect(() => {
    const element = viewElement(frame.current);
    if (element && active && passThrough) return openScreenBeneath(element);
  }, [frame, active, passThrough]);
}

/** Doesn't take the focus from a user who is writing in the conversation. */
function takeFocus(element: HTMLElement): () => void {
  const opener = document.activeElement;
  if (isEditable(opener)) return () => {};
  element.focus({ preventScroll: true });
  return () => {
    const { activeElement } = document;
    if (activeElement === document.body || element.contains(activeElement)) focus(opener);
  };
}

/** Keeps the keyboard focus out of a hidden panel. Returns the function that restores it. */
function shelve(element: HTMLElement): () => void {
  const { activeElement } = document;
  const focused = element.contains(activeElement) ? activeElement : null;
  element.inert = true;
  return () => {
    element.inert = false;
    if (document.activeElement === document.body) focus(focused);
  };
}

function focus(element: Element | null): void {
  if (element instanceof HTMLElement && element.isConnected) element.focus({ preventScroll: true });
}

/**
 * The router lays a transparent screen over the one beneath, which then gets no pointer events and is hidden
 * from screen readers. This reverts both, and returns the function that restores the router's state.
 */
function openScreenBeneath(frame: HTMLElement): () => void {
  const layers: HTMLElement[] = [];
  let screen = frame;
  // Finds the element whose siblings are the other screens.
  while (screen.parentElement && screen.parentElement.childElementCount === 1) {
    screen = screen.parentElement;
    layers.push(screen);
  }
  for (const layer of layers) layer.style.pointerEvents = 'none';

  const hidden: Element[] = [];
  for (let below = screen.previousElementSibling; below; below = below.previousElementSibling) {
    if (below.getAttribute('aria-hidden') === 'true') hidden.push(below);
  }
  for (const below of hidden) below.removeAttribute('aria-hidden');

  return () => {
    for (const layer of layers) layer.style.pointerEvents = '';
    // If the frame has gone, the screen beneath is in front, and the router has removed the attribute itself.
    if (frame.isConnected) for (const below of hidden) below.setAttribute('aria-hidden', 'true');
  };
}

function isEditable(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));
}

/** Custom dialogs that bring a frame of their own, such as one with an animation, in place of the plain centred one. */
import type { ComponentType } from 'react';
import type { ModalConfigOf } from './modalManager';

export type CustomFrameProps = { config: ModalConfigOf<'custom'>; onClose: () => void };

const frames = new Map<unknown, ComponentType<CustomFrameProps>>();

export function registerCustomFrame(
  component: ComponentType<never>,
  frame: ComponentType<CustomFrameProps>,
): void {
  frames.set(component, frame);
}

export function customFrameOf(component: unknown): ComponentType<CustomFrameProps> | undefined {
  return frames.get(component);
}

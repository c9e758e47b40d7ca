import { Fragment, type ReactNode } from 'react';

/**
 * A translated text with views in it, such as a link. The text names them in braces, at the place that suits
 * its language.
 */
export function TextSlots({ text, slots }: { text: string; slots: Readonly<Record<string, ReactNode>> }) {
  return text.split(/\{(\w+)\}/).map((piece, index) => {
    const key = `${index}-${piece}`;
    return <Fragment key={key}>{index % 2 === 1 ? slots[piece] : piece}</Fragment>;
  });
}

import { Fragment, type ReactNode } from 'react';

/** A translated text with views within it, such as a link: the text has their names in braces, where its language wants them. */
export function TextSlots({ text, slots }: { text: string; slots: Readonly<Record<string, ReactNode>> }) {
  return text.split(/\{(\w+)\}/).map((piece, index) => {
    const key = `${index}-${piece}`;
    return <Fragment key={key}>{index % 2 === 1 ? slots[piece] : piece}</Fragment>;
  });
}

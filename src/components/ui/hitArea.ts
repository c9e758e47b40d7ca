/** What `hitSlop` is to phones, for browsers, which don't know it: an unseen border that takes presses. */
export function hitArea(slop: number) {
  const edge = -slop;
  return {
    _web: {
      _after: { content: '""', position: 'absolute', top: edge, right: edge, bottom: edge, left: edge },
    },
  } as const;
}

/** Fills its parent, and blurs and tints what shows through it. */

export type BlurFillProps = {
  /** From 0 to 100. */
  intensity: number;
  dark: boolean;
  /** It comes and goes by itself: within a parent that fades, browsers blur nothing until that has come to rest. */
  fades?: boolean;
};

/** Where it can't, what lies over it has to cover. */
export const canBlur: boolean = true;

/** At full intensity. */
const BLUR_PX = 40;
const TINT_OPACITY = 0.78;

export function BlurFill({ intensity, dark, fades = false }: BlurFillProps) {
  const share = intensity / 100;
  const tint = dark ? '25,25,25' : '249,249,249';
  const filter = `blur(${share * BLUR_PX}px)`;
  return (
    <div
      data-motion={fades ? 'fade' : undefined}
      style={{
        position: 'absolute',
        inset: 0,
        pointerEvents: 'none',
        backgroundColor: `rgba(${tint},${share * TINT_OPACITY})`,
        backdropFilter: filter,
        WebkitBackdropFilter: filter,
      }}
    />
  );
}

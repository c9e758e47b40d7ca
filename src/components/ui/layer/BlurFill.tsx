/** Fills its parent, and blurs and tints what shows through it. */

export type BlurFillProps = {
  /** From 0 to 100. */
  intensity: number;
  dark: boolean;
  /** Fades in and out by itself. Within a parent that fades, browsers blur nothing until the fade has ended. */
  fades?: boolean;
};

/** Where this is false, whatever lies over the fill needs an opaque background. */
export const canBlur: boolean = true;

/** The blur's radius at full intensity. */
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

/** How a part of a layer comes and goes in browsers. Phones move the layer as a whole. */
export type PartMotion = 'fade' | 'grow' | 'slideUp' | 'dropIn' | 'riseIn';

/** Marks a view as a part that moves by itself. */
export function movingPart(motion: PartMotion) {
  return { dataSet: { motion } };
}

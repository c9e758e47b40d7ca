/** How a part of a layer enters and leaves in browsers. Phones animate the layer as a whole. */
export type PartMotion = 'fade' | 'grow' | 'slideUp' | 'dropIn' | 'riseIn';

/** Marks a view as a part with its own animation. */
export function movingPart(motion: PartMotion) {
  return { dataSet: { motion } };
}

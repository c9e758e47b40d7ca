/** Colours of the light band in a `ShimmerView`, from left to right. The first also colours the rest of the content. */
export type ShimmerColors = readonly [string, ...string[]];

export const SHIMMER_COLORS: ShimmerColors = ['#E0E0E0', '#F0F0F0', '#F8F8F8', '#F0F0F0', '#E0E0E0'];

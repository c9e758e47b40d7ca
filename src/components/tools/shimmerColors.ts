/** Of the band of light in a `ShimmerView`, from left to right; the first also fills what the band leaves free. */
export type ShimmerColors = readonly [string, ...string[]];

export const SHIMMER_COLORS: ShimmerColors = ['#E0E0E0', '#F0F0F0', '#F8F8F8', '#F0F0F0', '#E0E0E0'];

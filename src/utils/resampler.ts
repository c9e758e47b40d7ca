/** How far the filter reaches to either side, in waves of the limit frequency. */
const REACH = 16;
/**
 * The limit frequency as a share of the highest that the slower rate can carry, which leaves room for the filter's
 * slope.
 */
const PASSED = 0.9;

/**
 * Turns a stream of samples into one of another rate, block by block. Frequencies that the new rate can't carry are
 * filtered out, since they would return as noise. Both rates are whole numbers.
 */
export function createResampler(fromRate: number, toRate: number): (block: Float32Array) => Float32Array {
  if (fromRate === toRate) return (block) => block;
  const divisor = greatestCommonDivisor(fromRate, toRate);
  // A new sample lies every `step` places, of which an old one spans `span`.
  const [step, span] = [fromRate / divisor, toRate / divisor];
  const limit = PASSED * Math.min(1, toRate / fromRate);
  const reach = Math.ceil(REACH / limit);
  const filters = Array.from({ length: span }, (_, place) => filterAt(place / span, limit, reach));

  let kept = new Float32Array(reach);
  let next = 0;
  return (block) => {
    const input = new Float32Array(kept.length + block.length);
    input.set(kept);
    input.set(block, kept.length);
    const reachable = input.length - 2 * reach;
    const output = new Float32Array(Math.max(0, Math.ceil((reachable * span - next) / step)));
    for (let at = 0; at < output.length; at += 1, next += step) {
      const first = Math.floor(next / span);
      let sum = 0;
      for (const [tap, weight] of (filters[next % span] ?? []).entries()) {
        sum += weight * (input[first + tap] ?? 0);
      }
      output[at] = sum;
    }
    const used = Math.min(input.length, Math.floor(next / span));
    kept = input.slice(used);
    next -= used * span;
    return output;
  };
}

/** Weights of the old samples around a new one, which lies `offset` behind the one at `reach`. */
function filterAt(offset: number, limit: number, reach: number): Float32Array {
  const weights = Float32Array.from({ length: 2 * reach + 1 }, (_, tap) => {
    const distance = tap - reach - offset;
    const wave = distance === 0 ? 1 : Math.sin(Math.PI * limit * distance) / (Math.PI * limit * distance);
    const fade = Math.max(0, Math.cos((Math.PI / 2) * (distance / (reach + 1)))) ** 2;
    return wave * fade;
  });
  const sum = weights.reduce((total, weight) => total + weight, 0);
  return weights.map((weight) => weight / sum);
}

function greatestCommonDivisor(a: number, b: number): number {
  return b === 0 ? a : greatestCommonDivisor(b, a % b);
}

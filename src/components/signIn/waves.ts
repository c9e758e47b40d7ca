/** The coloured lines behind the sign-in forms: their shapes, their motion and their frame rate. */
export type Wave = {
  /** Height of its centre line, as a share of the total height. */
  baseYRatio: number;
  amplitude: number;
  /** Cycles across the width. */
  frequency: number;
  /** In radians a second. */
  speed: number;
  phase: number;
  color: string;
  opacity: number;
  strokeWidth: number;
  /** In cycles a second. */
  pulseSpeed: number;
  pulseDepth: number;
  harmonic: number;
  harmonicAmp: number;
};

const DARK_COLORS = ['#FF6B6B', '#4ECDC4', '#45B7D1', '#A78BFA', '#F9A8D4', '#34D399', '#FBBF24'];
const LIGHT_COLORS = ['#E74C3C', '#1ABC9C', '#2E86C1', '#8E44AD', '#E91E63', '#27AE60', '#F39C12'];

const TURN = 2 * Math.PI;
const SAMPLE_STEP = 4;
const REDRAW_MS = 1000 / 30;

export function makeWaves(dark: boolean, random = Math.random): Wave[] {
  return (dark ? DARK_COLORS : LIGHT_COLORS).map((color, index, all) => ({
    baseYRatio: 0.15 + (0.7 * index) / (all.length - 1),
    amplitude: 15 + 30 * random(),
    frequency: 0.8 + 1.5 * random(),
    speed: (0.3 + 0.6 * random()) * (random() > 0.5 ? 1 : -1),
    phase: TURN * random(),
    color,
    opacity: dark ? 0.35 + 0.25 * random() : 0.25 + 0.2 * random(),
    strokeWidth: 1.5 + 1.5 * random(),
    pulseSpeed: 0.2 + 0.4 * random(),
    pulseDepth: 0.3 + 0.4 * random(),
    harmonic: 2 + Math.floor(3 * random()),
    harmonicAmp: 0.15 + 0.25 * random(),
  }));
}

export function wavePath(wave: Wave, width: number, height: number, seconds: number): string {
  const { frequency, speed, phase, pulseDepth, harmonic, harmonicAmp } = wave;
  const amplitude =
    wave.amplitude * (1 - pulseDepth + pulseDepth * Math.sin(TURN * wave.pulseSpeed * seconds));
  const centre = wave.baseYRatio * height;
  let path = '';
  for (let x = 0; x <= width; x += SAMPLE_STEP) {
    const angle = (TURN * frequency * x) / width;
    const swing =
      Math.sin(angle + speed * seconds + phase) +
      harmonicAmp * Math.sin(harmonic * angle + 1.3 * speed * seconds + 2 * phase);
    path += `${x === 0 ? 'M' : ' L'}${x} ${(centre + amplitude * swing).toFixed(1)}`;
  }
  return path;
}

/** Calls `redraw` thirty times a second, whatever the display's refresh rate. Returns the function that stops it. */
export function startRedrawing(redraw: () => void): () => void {
  let lastMs = Number.NaN;
  const onFrame = (nowMs: number) => {
    frame = requestAnimationFrame(onFrame);
    const elapsedMs = nowMs - lastMs;
    if (elapsedMs < REDRAW_MS) return;
    // The delay of this frame is subtracted from the time until the next one.
    lastMs = nowMs - (elapsedMs % REDRAW_MS || 0);
    redraw();
  };
  let frame = requestAnimationFrame(onFrame);
  return () => cancelAnimationFrame(frame);
}

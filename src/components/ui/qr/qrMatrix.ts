/*
 * Encodes text as a QR code and answers, for any position, whether the module there and its four
 * neighbours are dark. Callers use `x` for the column and `y` for the row.
 */
import { create } from 'qrcode/lib/core/qrcode';

export type QRErrorCorrectionLevel = 'low' | 'medium' | 'quartile' | 'high';

/** Whether a module and its neighbours are dark. */
type QRNeighbors = {
  current: boolean;
  top: boolean;
  bottom: boolean;
  left: boolean;
  right: boolean;
};

export type QRMatrix = {
  /** Number of modules on each side. */
  size: number;
  getNeighbors(x: number, y: number): QRNeighbors;
};

export function createQRMatrix(data: string, errorCorrectionLevel: QRErrorCorrectionLevel): QRMatrix {
  const { modules } = create(data, { errorCorrectionLevel });
  const { size } = modules;
  // The library's `get` takes the row first. Positions outside the code count as light, so modules
  // at the border have a free side there.
  const isDark = (x: number, y: number) =>
    x >= 0 && y >= 0 && x < size && y < size && modules.get(y, x) === 1;
  return {
    size,
    getNeighbors: (x, y) => ({
      current: isDark(x, y),
      top: isDark(x, y - 1),
      bottom: isDark(x, y + 1),
      left: isDark(x - 1, y),
      right: isDark(x + 1, y),
    }),
  };
}

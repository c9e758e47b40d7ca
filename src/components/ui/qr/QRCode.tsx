import { memo } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';
import { createQRMatrix, type QRErrorCorrectionLevel } from './qrMatrix';
import { qrShapes } from './qrShapes';

export { createQRMatrix, type QRMatrix } from './qrMatrix';

export type QRCodeProps = {
  data: string;
  size?: number;
  errorCorrectionLevel?: QRErrorCorrectionLevel;
  /** The default is black on white in every theme, since many readers can't read a light code on a dark background. */
  foregroundColor?: string;
  backgroundColor?: string;
};

export const QRCode = memo(function QRCode({
  data,
  size = 200,
  errorCorrectionLevel = 'medium',
  foregroundColor = '#000000',
  backgroundColor = '#FFFFFF',
}: QRCodeProps) {
  const matrix = createQRMatrix(data, errorCorrectionLevel);
  const { cell, modules, locators } = qrShapes(matrix, size);
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${size} ${size}`}>
      <Rect width={size} height={size} rx={1.5 * cell} fill={backgroundColor} />
      <Path d={modules} fill={foregroundColor} />
      <Path d={locators} fill={foregroundColor} fillRule="evenodd" />
    </Svg>
  );
});

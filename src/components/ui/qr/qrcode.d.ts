// The encoder alone, without the package's drawing and file parts.
declare module 'qrcode/lib/core/qrcode' {
  export { create } from 'qrcode';
}

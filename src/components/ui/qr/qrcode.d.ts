// Types of the encoder alone, without the package's rendering and file output.
declare module 'qrcode/lib/core/qrcode' {
  export { create } from 'qrcode';
}

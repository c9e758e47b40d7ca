// Files that the bundler hands over as assets.
declare module '*.ttf' {
  const asset: number | string;
  export default asset;
}

declare module '*.woff2' {
  const asset: number | string;
  export default asset;
}

declare module '*.png' {
  const asset: number | string;
  export default asset;
}

declare module '*.webp' {
  const asset: number | string;
  export default asset;
}

declare module '*.wav' {
  const asset: number | string;
  export default asset;
}

declare module '*.txt' {
  const asset: number;
  export default asset;
}

// The address of the script, in browsers only. Phones read it with `readLargeText`.
declare module 'mermaid/dist/mermaid.min.js' {
  const script: string;
  export default script;
}

declare module 'pdfjs-dist/legacy/build/pdf.min.mjs' {
  const script: string;
  export default script;
}

declare module 'pdfjs-dist/legacy/build/pdf.worker.min.mjs' {
  const script: string;
  export default script;
}

// Built for browsers, and so without Node's modules. Phones read its source with `readLargeText`.
declare module 'mammoth/mammoth.browser.min.js' {
  const mammoth: {
    convertToHtml(input: { arrayBuffer: ArrayBufferLike }): Promise<{ value: string }>;
  };
  export default mammoth;
}

// Of the bundlers: the files of a folder, each of which loads when it is called for.
declare namespace NodeJS {
  interface Require {
    context(
      folder: string,
      recursive: boolean,
      files: RegExp,
      mode: 'lazy',
    ): { keys(): string[]; (file: string): Promise<unknown> };
  }
}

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

// In browsers the address of the script, on phones its text.
declare module 'mermaid/dist/mermaid.min.js' {
  const script: string;
  export default script;
}

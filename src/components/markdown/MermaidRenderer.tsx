export function MermaidRenderer(_: { content: string }) {
  return null;
}

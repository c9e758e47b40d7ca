export function SubmitCard(_: { content: string }) {
  return null;
}

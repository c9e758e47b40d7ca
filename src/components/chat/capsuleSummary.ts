export function capsuleSummary(text: string | null | undefined): string {
  const [firstLine = ''] = (text ?? '').split('\n', 1);
  return firstLine.trim();
}

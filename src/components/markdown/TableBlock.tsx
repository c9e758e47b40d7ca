type TableBlockProps = {
  headers: readonly string[];
  rows: readonly (readonly string[])[];
  selectable: boolean;
};

export function RenderTableBlock(_: TableBlockProps) {
  return null;
}

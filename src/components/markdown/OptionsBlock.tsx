type OptionsBlockProps = {
  items: readonly string[];
  selectable: boolean;
  onOptionPress?: (option: { title: string }) => void;
};

export function RenderOptionsBlock(_: OptionsBlockProps) {
  return null;
}

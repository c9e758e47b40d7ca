/** The small pieces that tool cards and the views in them share. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '@/components/ui/Text';

export function ToolError({ message }: { message: string }) {
  return <Text>{message}</Text>;
}

/** `fullWidth` reaches the edges of the card. */
export function ToolSectionView({
  title,
  children,
}: {
  title?: string;
  fullWidth?: boolean;
  children?: ReactNode;
}) {
  return (
    <View>
      {!!title && <Text>{title}</Text>}
      {children}
    </View>
  );
}

/** Plain text in the typewriter face. */
export function CodeView({ code }: { code: string; language?: string }) {
  return <Text>{code}</Text>;
}

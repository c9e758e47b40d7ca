import { Text } from '@/components/ui/Text';
export function ThreadOpenBench() {
  return <Text testID="thread-open-bench-idle">bench ready</Text>;
}

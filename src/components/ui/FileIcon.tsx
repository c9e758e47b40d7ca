import { View } from 'react-native';
import { onDemand } from './onDemand';

// The icons of all file types are a large bundle, and few first screens show a file.
const FileGlyph = onDemand(async () => (await import('./FileGlyph')).FileGlyph);

/** The icon of a file's type. `fileName` may be a whole path. */
export function FileIcon({ fileName, size = 24 }: { fileName: string; size?: number }) {
  return (
    <View aria-hidden style={{ width: size, height: size, flexShrink: 0 }}>
      <FileGlyph fileName={fileName} size={size} />
    </View>
  );
}

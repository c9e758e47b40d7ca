import { File, Paths } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';

/**
 * A shortcut with one step, which opens the app's own link. Newer systems only import a signed file: before a release,
 * sign this one with `shortcuts sign` on a Mac.
 */
const SHORTCUT = `<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0">
<dict>
  <key>WFWorkflowMinimumClientVersion</key><integer>900</integer>
  <key>WFWorkflowActions</key>
  <array>
    <dict>
      <key>WFWorkflowActionIdentifier</key><string>is.workflow.actions.openurl</string>
      <key>WFWorkflowActionParameters</key>
      <dict><key>WFInput</key><string>norvo://quick-ask</string></dict>
    </dict>
  </array>
</dict>
</plist>
`;

export async function offerQuickAskShortcut(dialogTitle: string): Promise<void> {
  const file = new File(Paths.cache, 'quick-ask.shortcut');
  file.write(SHORTCUT);
  await shareAsync(file.uri, {
    UTI: 'com.apple.shortcut',
    mimeType: 'application/octet-stream',
    dialogTitle,
  });
}

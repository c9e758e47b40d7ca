/** Agent messages whose text can be selected by a long press, and an input for pasting it. */
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MessageView } from '@/components/chat/message/MessageView';
import { closeMessageSelection } from '@/components/chat/selection/messageSelectionStore';
import { TextField } from '@/components/ui/FormField';
import { PRODUCT_NAME } from '@/config/branding';
import type { AgentTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';

/**
 * Shows a paste field above a scrolling list of agent messages made from fixed texts. The texts
 * become messages once, when the module loads, and the component draws them in that order. The
 * session id is a constant handed to the message views.
 */
const SESSION_ID = 'dev-long-press-select';
/**
 * Base of the creation times, which rise by 60,000 for each message: `code`, the third text, gets
 * this value plus 120,000.
 */
const STARTS_AT = 1_793_350_000_000;

const LONG_SENTENCE = `这是用来检查长按选择的一段文字，请确认 ${PRODUCT_NAME} 的拖动手柄可以把范围扩展到其他段落，并且菜单在长消息上的位置合适。`;

/**
 * Blank lines between the parts make separate Markdown blocks, while the single line break inside
 * the list keeps its two entries in one block. `long` numbers its six paragraphs from 1, so that
 * one can tell how far a selection reaches.
 */
const TEXTS = {
  plain: '长按这句话，整句都会高亮，两端出现拖动手柄，上方出现深色菜单。',
  multi: [
    '这一段有**粗体**和`行内代码`，选择时显示为读到的纯文本。',
    '长按这一段，只会选中这一段。',
    '- 第一项\n- 第二项',
    '选择文字时不应打开[这个链接](https://example.com/docs)。',
  ].join('\n\n'),
  code: '先运行构建命令：\n\n```bash\nnpm run build -- --mode production\n```\n\n然后查看输出。',
  file: '报告已经写好：\n\n/Users/dev/reports/summary.pdf',
  long: Array.from({ length: 6 }, (_, index) => `第 ${index + 1} 段：${LONG_SENTENCE}`).join('\n\n'),
};

/**
 * `Object.entries` keeps the written order of these keys, so `plain` comes first, with the id
 * `lps-plain`.
 */
const MESSAGES: readonly AgentTextMessage[] = Object.entries(TEXTS).map(([key, text], index) => ({
  kind: 'agent-text',
  id: `lps-${key}`,
  createdAt: STARTS_AT + index * 60_000,
  text,
}));

/**
 * A drag of the list closes the open selection. `collapsable={false}` keeps the wrappers as native
 * views on Android, where views used just for layout may be flattened away, so that their test ids
 * can be found.
 */
export function LongPressSelectFixture() {
  return (
    <View style={styles.page}>
      <View style={styles.field}>
        <TextField multiline placeholder="粘贴到这里验证" testID="long-press-select-paste" />
      </View>
      <ScrollView
        testID="long-press-select-list"
        contentContainerStyle={styles.messages}
        onScrollBeginDrag={() => closeMessageSelection()}
      >
        {MESSAGES.map((message) => (
          <View key={message.id} testID={`long-press-select-${message.id}`} collapsable={false}>
            <MessageView message={message} metadata={null} sessionId={SESSION_ID} />
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.chat.backdrop },
  field: { padding: ui.space[4] },
  messages: { gap: ui.space[3], paddingBottom: ui.space[8] },
}));

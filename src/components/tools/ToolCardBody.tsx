/** What an open card shows: the tool's own view, or the plain input and output. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { Icon } from '@/components/ui/icons/Icon';
import { useViewSource } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { lacksDetails } from '@/sync/transcript/items/toolDetails';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ShimmerView } from './ShimmerView';
import { CodeView, MissingDetails, TOOL_BODY_INSET, ToolError, ToolSectionView } from './ToolPieces';
import { hasToolValue, toolValueText } from './toolText';
import { getToolViewComponent } from './toolViewRegistry';
import type { ToolViewProps } from './toolViewTypes';

type ToolCardBodyProps = ToolViewProps & { hasError: boolean; viewShowsError: boolean };

export function ToolCardBody({ hasError, viewShowsError, ...props }: ToolCardBodyProps) {
  const { tool } = props;
  const OwnView = useViewSource(getToolViewComponent(tool.name || 'unknown'));
  const isWithoutDetails = lacksDetails(tool);
  // While the view loads nothing is shown, so that the card grows once.
  if (OwnView === undefined && !isWithoutDetails) return null;
  const error = hasError && <ToolError message={toolValueText(tool.result)} />;
  const raw = error || <RawSections tool={tool} />;
  return (
    <View style={styles.body}>
      {isWithoutDetails ? (
        <MissingDetails />
      ) : OwnView ? (
        <ErrorBoundary content={tool} fallback={raw}>
          <OwnView {...props} />
          {!viewShowsError && error}
        </ErrorBoundary>
      ) : (
        raw
      )}
    </View>
  );
}

function RawSections({ tool: { input, state, result } }: { tool: ToolCall }) {
  return (
    <>
      {hasToolValue(input) && (
        <ToolSectionView title={t('toolView.input')}>
          <CodeView code={toolValueText(input)} isInput />
        </ToolSectionView>
      )}
      {state === 'completed' && hasToolValue(result) && (
        <ToolSectionView title={t('toolView.output')}>
          <CodeView code={toolValueText(result)} />
        </ToolSectionView>
      )}
    </>
  );
}

const IMAGE_SIZE = 300;

/** Placeholder for an image that is being generated. */
export function ImageGenerationPlaceholder() {
  const { textSecondary, chat } = useUnistyles().theme.colors;
  return (
    <View style={styles.placeholder}>
      <ShimmerView
        shimmerColors={[chat.panelLow, chat.panel, chat.panelLow]}
        duration={2000}
        style={styles.shimmer}
      >
        <View style={styles.image} />
      </ShimmerView>
      <View style={styles.caption}>
        <Icon name="sparkles-outline" size={22} color={textSecondary} />
        <Text style={styles.captionText}>{t('tools.generatingImage')}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { paddingHorizontal: TOOL_BODY_INSET, paddingTop: ui.space[2] },
  placeholder: {
    width: IMAGE_SIZE,
    maxWidth: '92%',
    marginHorizontal: TOOL_BODY_INSET,
    marginBottom: ui.space[3],
    pointerEvents: 'none',
  },
  shimmer: { borderRadius: ui.radius.control, overflow: 'hidden' },
  image: { height: IMAGE_SIZE, backgroundColor: theme.colors.text },
  caption: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
  },
  captionText: { ...ui.type.label, color: theme.colors.textSecondary },
}));

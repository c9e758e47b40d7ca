/** Not everything on the user's side was typed by the user: reports and outside events are shown as cards. */
import { View } from 'react-native';
import { WobbaCardRow } from '@/components/ui/bubble/WobbaBubble';
import { parseThreadReport, reportHeaderLabel, type ThreadReport } from '@/sync/personas/texts/threadReports';
import { wobbaOwningMainSegment } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useStorage } from '@/sync/store/storage';
import { ui } from '@/theme/sizeTokens';
import { useIsCompactDisplay } from '../displayMode';
import { ExternalSourceEventCard } from '../external/ExternalSourceEventCard';
import { type ExternalSourceDelivery, parseExternalSourceDelivery } from '../external/externalSourceDelivery';
import { persistedMessageId } from '../list/buildChatRows';
import { UserTextBlock, type UserTextBlockProps } from './UserTextBlock';
import { WobbaThreadReport } from './WobbaThreadReport';

export function UserTextOrThreadReport(props: UserTextBlockProps) {
  const { message, sessionId } = props;
  const report = parseThreadReport(message.text, persistedMessageId(message));
  if (report)
    return <Report report={report} headerLabel={reportHeaderLabel(message.text)} sessionId={sessionId} />;
  const delivery = parseExternalSourceDelivery(message.text);
  if (delivery) return <Events delivery={delivery} messageId={message.id} sessionId={sessionId} />;
  return <UserTextBlock {...props} />;
}

function Report({
  report,
  headerLabel,
  sessionId,
}: {
  report: ThreadReport;
  headerLabel: string | null;
  sessionId: string;
}) {
  const wobbaId = useWobbaStore(({ wobbas }) => wobbaOwningMainSegment(wobbas, sessionId)?.id ?? null);
  const compact = useIsCompactDisplay(sessionId);
  // A persona reports a failed thread in its own words.
  if (wobbaId && report.status === 'failed') return null;
  const card = (
    <WobbaThreadReport wobbaId={wobbaId} report={report} sessionId={sessionId} headerLabel={headerLabel} />
  );
  return compact ? <WobbaCardRow style={spaced}>{card}</WobbaCardRow> : <View style={spaced}>{card}</View>;
}

function Events({
  delivery,
  messageId,
  sessionId,
}: {
  delivery: ExternalSourceDelivery;
  messageId: string;
  sessionId: string;
}) {
  const metadata = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata);
  const compact = useIsCompactDisplay(sessionId);
  const card = <ExternalSourceEventCard delivery={delivery} messageId={messageId} metadata={metadata} />;
  return compact ? <WobbaCardRow style={spaced}>{card}</WobbaCardRow> : <View style={inset}>{card}</View>;
}

const spaced = { marginBottom: ui.space[4] };
const inset = { ...spaced, marginHorizontal: ui.space[4] };

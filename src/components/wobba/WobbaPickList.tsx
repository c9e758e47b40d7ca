/** Lists the personas, so that the user can choose one to share something with. Choosing one doesn't open it. */
import { useEffect } from 'react';
import { ScrolledRows } from '@/components/ui/ScrolledRows';
import { formatPickTime } from '@/sync/personas/texts/pickPreview';
import { subscribeWobbas } from '@/sync/personas/wobbaPolls';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { RailSectionTitle } from './RailRow';
import { useWobbaPickPreview } from './useWobbaPickPreview';
import { WobbaRow } from './WobbaRow';

/** This text is the same in every language. */
const LAST_USED = '上次';

export function WobbaPickList({
  machineId,
  selectedId,
  lastUsedId,
  onPick,
  disabled = false,
  testID,
}: {
  machineId: string;
  selectedId?: string | null;
  lastUsedId?: string | null;
  onPick: (wobba: WobbaRecord) => void;
  disabled?: boolean;
  testID?: string;
}) {
  // The rows are whatever the store holds. `machineId` doesn't filter them; it only serves the
  // subscription below and the previews.
  const wobbas = useWobbaStore((state) => state.wobbas);
  useEffect(() => {
    // The result is handed to React as the effect's cleanup, so a change of `machineId` ends the
    // old subscription before the new one starts. An empty id subscribes to nothing.
    if (machineId) return subscribeWobbas(machineId);
  }, [machineId]);
  return (
    <ScrolledRows
      rows={wobbas}
      contentContainerStyle={LIST_PADDING}
      header={<RailSectionTitle title={t('wobbaUi.mine')} />}
      renderRow={(item) => (
        <PickRow
          key={item.id}
          machineId={machineId}
          wobba={item}
          active={item.id === selectedId}
          lastUsed={item.id === lastUsedId}
          disabled={disabled}
          onPress={onPick}
        />
      )}
      testID={testID}
    />
  );
}

/**
 * A component of its own because each persona needs its own call of the preview hook, and hooks
 * can't be called in a callback that runs once per item of a list whose length changes.
 */
function PickRow({
  machineId,
  wobba,
  active,
  lastUsed,
  disabled,
  onPress,
}: {
  machineId: string;
  wobba: WobbaRecord;
  active: boolean;
  lastUsed: boolean;
  disabled: boolean;
  onPress: (wobba: WobbaRecord) => void;
}) {
  // The subtitle and the time both come from this one value. They are read with `?.`, so the row
  // is still drawn while there is no preview.
  const preview = useWobbaPickPreview(machineId, wobba.mainThreadId, wobba.lastMessagePreview);
  return (
    <WobbaRow
      wobba={wobba}
      active={active}
      onPress={onPress}
      variant="pick"
      menu={false}
      disabled={disabled}
      hint={lastUsed ? LAST_USED : undefined}
      subtitle={preview?.text}
      time={formatPickTime(preview?.at)}
      testID={`share-wobba-${wobba.id}`}
    />
  );
}

const LIST_PADDING = { paddingHorizontal: ui.space[2], paddingBottom: ui.space[3], gap: 2 };

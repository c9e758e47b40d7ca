/*
 * Scans the app's cache on this device, lists its size by kind, and clears it after a
 * confirmation. The loaded summary drives the whole section: the rows, the button and the amounts
 * in the dialogs. A successful clearing puts its own result in place of the summary, and otherwise
 * the cache is scanned again.
 */
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { t } from '@/text';
import { clearDeviceCache, scanDeviceCache } from '@/utils/deviceCache';
import { type DeviceCacheSummary, freedBytes } from '@/utils/deviceCachePlan';
import { CardNote, SizeRow, StorageButton, StorageHeading } from './StorageParts';
import { formatBinarySize } from './storageTexts';

/** Shows and clears the app's cache on this device. */
export function DeviceCacheSection() {
  // Here update replaces the summary directly, which saves a second scan after clearing.
  const { data: summary, loading, reload, update } = useKeyedLoad('device', scanDeviceCache);
  const { run, busy } = useAction();

  // Takes the summary from the moment of the press, so the prompt and the freed amount start from
  // the same numbers even if the section loads anew meanwhile.
  const clear = async (before: DeviceCacheSummary) => {
    // Names the cleanable bytes, which can be fewer than the total shown above.
    const prompt = t('storage.deviceClearConfirmPrompt', { size: formatBinarySize(before.cleanableBytes) });
    const options = { confirmText: t('storage.deviceClearConfirmAction') };
    if (!(await Modal.confirm(t('storage.deviceClearConfirmTitle'), prompt, options))) return;
    const isDone = await run(clearDeviceCache, {
      onDone: (after) => {
        update(() => after);
        const freed = formatBinarySize(freedBytes(before, after));
        Modal.alert(t('storage.deviceClearAction'), t('storage.deviceClearResult', { freed }));
      },
      failureTitle: t('storage.deviceClearError'),
    });
    // An attempt that failed may still have removed some files, so the old sizes can't be relied
    // on.
    if (!isDone) await reload();
  };

  // The const assertion keeps the keys literal, so they can index the buckets of the summary.
  const buckets = [
    { key: 'sessionFiles', title: t('storage.deviceBucketSessionFiles') },
    { key: 'images', title: t('storage.deviceBucketImages') },
    { key: 'temp', title: t('storage.deviceBucketTemp') },
    { key: 'other', title: t('storage.deviceBucketOther') },
  ] as const;
  // Kinds that take no space are left out. The total shows its loading state only until the first
  // summary, so a reload keeps the old number visible. The button stays disabled without a summary
  // or with 0 cleanable bytes.
  return (
    <>
      <StorageHeading>{t('storage.deviceSectionTitle')}</StorageHeading>
      <ItemGroup testID="storage-device-cache">
        <Item
          title={t('storage.deviceCacheTotal')}
          detail={summary && formatBinarySize(summary.totalBytes)}
          loading={loading && !summary}
          testID="storage-device-cache-total"
        />
        {summary &&
          buckets
            .filter(({ key }) => summary.buckets[key] > 0)
            .map(({ key, title }) => (
              <SizeRow
                key={key}
                title={title}
                bytes={summary.buckets[key]}
                testID={`storage-device-bucket-${key}`}
              />
            ))}
        <CardNote>{t('storage.deviceCacheHint')}</CardNote>
      </ItemGroup>
      <StorageButton
        label={t('storage.deviceClearAction')}
        busy={!!summary && (busy || loading)}
        disabled={!summary?.cleanableBytes}
        onPress={() => summary && void clear(summary)}
        testID="storage-device-clear-button"
      />
    </>
  );
}

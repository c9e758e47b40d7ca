/** Shows what a machine's clean-up has found on its disk. */
import { useUnistyles } from 'react-native-unistyles';
import { diskPressureTitle, diskSize } from '@/components/machines/disk/diskPressure';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import type { DiskPressure } from '@/sync/machines/diskPressure';
import type { CleanupPreview, LegacyPreview } from '@/sync/ops/machineStorage';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { CardNote, CardTitle, CategoryRow, SizeRow } from './StorageParts';

/** These colours are the same in every theme. */
const RED = '#D93025';
const AMBER = '#B08800';

export function StoragePressureCard({ level, worst, volumes }: DiskPressure) {
  const { colors } = useUnistyles().theme;
  const color = level === 'notice' ? AMBER : RED;
  return (
    <ItemGroup testID="storage-disk-pressure">
      <CardTitle
        title={diskPressureTitle(level)}
        color={inkOf(color, colors)}
        text={worst && t('storage.diskPressureBody', { disk: worst.label, free: diskSize(worst.freeBytes) })}
      />
      <CardTitle title={t('storage.diskPressureVolumes')} />
      {volumes.map(({ path, label, freeBytes, totalBytes }) => (
        <Item key={path} title={label} detail={`${diskSize(freeBytes)} / ${diskSize(totalBytes)}`} />
      ))}
    </ItemGroup>
  );
}

export function CleanupCards({ preview }: { preview: CleanupPreview }) {
  const { freeBytes, managedBytes, cleanableBytes, budgetBytes, lowDisk, warnings, categories } = preview;
  return (
    <>
      <ItemGroup testID="storage-summary">
        <CardTitle title={t('storage.runtimeBudget')} />
        <SizeRow title={t('storage.freeSpace')} bytes={freeBytes} />
        <SizeRow title={t('storage.managedData')} bytes={managedBytes} />
        <SizeRow title={t('storage.plannedCleanup')} bytes={cleanableBytes} />
        <SizeRow title={t('storage.totalBudget')} bytes={budgetBytes} />
        {lowDisk && <CardNote>{t('storage.lowDisk')}</CardNote>}
        <WarningNote warnings={warnings} />
      </ItemGroup>
      <ItemGroup testID="storage-categories">
        <CardTitle title={t('storage.categories')} />
        {categories.map((category) => (
          <CategoryRow
            key={category.id}
            id={category.id}
            total={category.bytes}
            cleanable={category.cleanableBytes}
            isProtected={category.protected}
            testID={`storage-category-${category.id}`}
          />
        ))}
      </ItemGroup>
    </>
  );
}

export function LegacyCard({ preview }: { preview: LegacyPreview }) {
  const { totalBytes, reclaimableBytes, categories, warnings } = preview;
  return (
    <ItemGroup testID="storage-legacy">
      <CardTitle title={t('storage.legacyTitle')} text={t('storage.legacyDescription')} />
      <SizeRow title={t('storage.legacyTotal')} bytes={totalBytes} />
      <SizeRow title={t('storage.legacyReclaimable')} bytes={reclaimableBytes} />
      {categories
        .filter(({ bytes }) => bytes > 0)
        .map(({ id, bytes, reclaimableBytes: cleanable, protectedItems: count }) => (
          <CategoryRow
            key={id}
            id={id}
            total={bytes}
            cleanable={cleanable}
            note={count > 0 ? t('storage.legacyProtected', { count }) : undefined}
            testID={`storage-legacy-category-${id}`}
          />
        ))}
      <WarningNote warnings={warnings} />
    </ItemGroup>
  );
}

function WarningNote({ warnings: { length: count } }: { warnings: readonly unknown[] }) {
  return count > 0 && <CardNote>{t('storage.warningSummary', { count })}</CardNote>;
}

/** Shows what a machine's clean-up has found on its disk. */
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { diskPressureTitle, diskSize } from '@/components/machines/disk/diskPressure';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import type { DiskPressure } from '@/sync/machines/diskPressure';
import type { CleanupPreview, LegacyPreview } from '@/sync/ops/machineStorage';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { CategoryRow, SizeRow } from './StorageParts';

/** These colours are the same in every theme. */
const RED = '#D93025';
const AMBER = '#B08800';

export function StoragePressureCard({ level, worst, volumes }: DiskPressure) {
  const { colors } = useUnistyles().theme;
  const color = level === 'notice' ? AMBER : RED;
  return (
    <View testID="storage-disk-pressure">
      <ItemGroup>
        <Item
          title={diskPressureTitle(level)}
          titleStyle={{ color: inkOf(color, colors) }}
          subtitle={
            worst && t('storage.diskPressureBody', { disk: worst.label, free: diskSize(worst.freeBytes) })
          }
        />
      </ItemGroup>
      <ItemGroup title={t('storage.diskPressureVolumes')}>
        {volumes.map(({ path, label, freeBytes, totalBytes }) => (
          <Item key={path} title={label} detail={`${diskSize(freeBytes)} / ${diskSize(totalBytes)}`} />
        ))}
      </ItemGroup>
    </View>
  );
}

export function CleanupCards({ preview }: { preview: CleanupPreview }) {
  const { freeBytes, managedBytes, cleanableBytes, budgetBytes, lowDisk, warnings, categories } = preview;
  return (
    <>
      <ItemGroup
        title={t('storage.runtimeBudget')}
        footer={[lowDisk && t('storage.lowDisk'), warningSummary(warnings)].filter(Boolean).join('\n')}
        testID="storage-summary"
      >
        <SizeRow title={t('storage.freeSpace')} bytes={freeBytes} />
        <SizeRow title={t('storage.managedData')} bytes={managedBytes} />
        <SizeRow title={t('storage.plannedCleanup')} bytes={cleanableBytes} />
        <SizeRow title={t('storage.totalBudget')} bytes={budgetBytes} />
      </ItemGroup>
      <ItemGroup title={t('storage.categories')} testID="storage-categories">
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
    <ItemGroup
      title={t('storage.legacyTitle')}
      footer={[t('storage.legacyDescription'), warningSummary(warnings)].filter(Boolean).join('\n')}
      testID="storage-legacy"
    >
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
    </ItemGroup>
  );
}

function warningSummary({ length: count }: readonly unknown[]): string {
  return count > 0 ? t('storage.warningSummary', { count }) : '';
}

/** A model in the list, and the heading of a section. */
import { memo, type Ref } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { touchSize } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { getDefaultAvatarForModelOption } from '@/sync/models/modelAvatars';
import { isFreeModel, type ListedModel } from '@/sync/models/pickerGroups';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from '../ChoiceRow';
import { QuotaText } from '../quota/QuotaText';

const AVATAR_SIZE = 28;

/** A gateway offers hundreds of models, and choosing one changes only two rows. */
export const ProfileRow = memo(function ProfileRow({
  model,
  isSelected,
  isDefault,
  variant,
  onChoose,
  ref,
}: {
  model: ListedModel;
  isSelected: boolean;
  isDefault: boolean;
  variant: 'inline' | 'modal';
  onChoose: ((modelId: string) => void) | undefined;
  ref?: Ref<View>;
}) {
  const { id, name, chat, description } = model;
  const isInline = variant === 'inline';
  const testID = `profile-picker-model-${id}`;
  return (
    <ChoiceRow
      ref={ref}
      look={isInline ? 'radio' : 'fill'}
      mark={!isInline && <ModelAvatar model={model} />}
      title={name || id}
      badges={
        <>
          {isDefault && <Mark icon="star" />}
          {model.supportsVision === true && <Mark icon="image-outline" testID={`${testID}-vision`} />}
          {model.supportsComputerUse === true && (
            <Mark icon="desktop-outline" testID={`${testID}-computer-use`} />
          )}
          {isFreeModel(model) && <Text style={styles.free}>{t('i18nSettings.free')}</Text>}
        </>
      }
      subtitle={isInline ? chat.model : description || chat.model}
      isChosen={isSelected}
      onPress={() => onChoose?.(id)}
      testID={testID}
    />
  );
});

export function ProfileSectionHeader({
  title,
  count,
  quota,
  isOpen,
  onPress,
  testID,
}: {
  title: string;
  count: number;
  quota: { text: string; color: string } | null;
  isOpen: boolean;
  onPress: () => void;
  testID: string;
}) {
  return (
    <View style={styles.header}>
      <DisclosureRow
        // The non-breaking spaces keep the count on the same line as the end of the title.
        label={`${title}\u00A0·\u00A0${count}`}
        isOpen={isOpen}
        onPress={onPress}
        style={styles.heading}
        labelStyle={styles.headingText}
        labelLines={2}
        testID={testID}
      />
      {quota && (
        <QuotaText color={quota.color} numberOfLines={1} style={styles.quota} testID={`${testID}-quota`}>
          {quota.text}
        </QuotaText>
      )}
    </View>
  );
}

function ModelAvatar({ model: { id, vendor } }: { model: ListedModel }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const avatarId = getDefaultAvatarForModelOption({ modelId: id, vendor });
  if (avatarId) return <Avatar id={avatarId} size={AVATAR_SIZE} />;
  return (
    <View style={styles.noAvatar}>
      <Icon name="server-outline" size={15} color={textSecondary} />
    </View>
  );
}

function Mark({ icon, testID }: { icon: IconName; testID?: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View testID={testID}>
      <Icon name={icon} size={13} color={textSecondary} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // If there is no room beside the title, the quota wraps below it.
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', paddingRight: ui.space[3] },
  heading: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: touchSize(ui.control.compact),
    paddingHorizontal: ui.space[3],
  },
  headingText: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  quota: { ...semiBoldText(), marginLeft: 'auto', paddingLeft: ui.space[3] },
  free: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    overflow: 'hidden',
    color: theme.colors.textSecondary,
    backgroundColor: theme.colors.surfaceHighest,
  },
  noAvatar: {
    width: AVATAR_SIZE,
    height: AVATAR_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
}));

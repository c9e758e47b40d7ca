/**
 * A machine's models in sections, of which one is chosen.
 * STAND-IN: the sections don't say yet what is left of a quota or of the balance, and no subscription can be connected here.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { getDefaultAvatarForModelOption } from '@/sync/models/modelAvatars';
import {
  isFreeModel,
  type ListedModel,
  type ModelSection,
  modelSections,
  startsOpen,
} from '@/sync/models/pickerGroups';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChoiceRow } from './ChoiceRow';
import { GrowingRows } from './GrowingRows';

const AVATAR_SIZE = 28;

export type LlmProfileListProps = {
  models: readonly ListedModel[];
  selectedModelId?: string;
  /** Marked with a star. */
  defaultModelId?: string;
  /** Also called for the selected model. */
  onModelChange?: (modelId: string) => void;
  /** "inline" leaves out the vendors' marks. */
  variant?: 'inline' | 'modal';
};

export function LlmProfileList({
  models,
  selectedModelId,
  defaultModelId,
  onModelChange,
  variant = 'inline',
}: LlmProfileListProps) {
  return (
    <View role="radiogroup" style={styles.list}>
      {modelSections(models).map((section) => (
        <Section key={section.key} section={section} selectedModelId={selectedModelId}>
          {(model) => (
            <ProfileRow
              key={model.id}
              model={model}
              isSelected={model.id === selectedModelId}
              isDefault={model.id === defaultModelId}
              hasAvatar={variant === 'modal'}
              onPress={() => onModelChange?.(model.id)}
            />
          )}
        </Section>
      ))}
    </View>
  );
}

function Section({
  section,
  selectedModelId,
  children,
}: {
  section: ModelSection;
  selectedModelId: string | undefined;
  children: (model: ListedModel) => React.ReactElement;
}) {
  // Until the user has opened or closed it, a section follows the selection.
  const [chosen, setChosen] = useState<boolean | null>(null);
  const isOpen = chosen ?? startsOpen(section, selectedModelId);
  return (
    <View>
      <DisclosureRow
        label={`${section.title} · ${section.models.length}`}
        isOpen={isOpen}
        onPress={() => setChosen(!isOpen)}
        style={styles.header}
        labelStyle={styles.headerText}
        testID={`profile-picker-section-${section.key}`}
      />
      {isOpen && <GrowingRows>{section.models.map(children)}</GrowingRows>}
    </View>
  );
}

function ProfileRow({
  model,
  isSelected,
  isDefault,
  hasAvatar,
  onPress,
}: {
  model: ListedModel;
  isSelected: boolean;
  isDefault: boolean;
  hasAvatar: boolean;
  onPress: () => void;
}) {
  const { id, name, chat, description, vendor } = model;
  const avatarId = getDefaultAvatarForModelOption({ modelId: id, vendor: textOr(vendor) });
  return (
    <ChoiceRow
      mark={hasAvatar && (avatarId ? <Avatar id={avatarId} size={AVATAR_SIZE} /> : <NoAvatar />)}
      title={name || id}
      badges={
        <>
          {isDefault && <Badge icon="star" />}
          {model.supportsVision === true && <Badge icon="image-outline" />}
          {model.supportsComputerUse === true && <Badge icon="desktop-outline" />}
          {isFreeModel(model) && <Text style={styles.free}>{t('i18nSettings.free')}</Text>}
        </>
      }
      subtitle={textOr(description) || chat.model}
      isChosen={isSelected}
      onPress={onPress}
      testID={`profile-picker-model-${id}`}
    />
  );
}

function NoAvatar() {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <View style={styles.noAvatar}>
      <Icon name="server-outline" size={15} color={textSecondary} />
    </View>
  );
}

function Badge({ icon }: { icon: IconName }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <Icon name={icon} size={13} color={textSecondary} />;
}

const textOr = (value: unknown) => (typeof value === 'string' ? value : undefined);

const styles = StyleSheet.create((theme) => ({
  list: { gap: ui.space[2] },
  header: { minHeight: ui.control.compact, paddingHorizontal: ui.space[3] },
  headerText: { ...ui.type.label, ...semiBoldText(), flex: 1, color: theme.colors.textSecondary },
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

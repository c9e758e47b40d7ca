/** The theme page. Each change is applied to the whole app at once, and stored when the user saves. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { touchGap } from '@/components/ui/hitArea';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { Surface } from '@/components/ui/Surface';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { resolveTheme } from '@/theme/resolveTheme';
import { ui } from '@/theme/sizeTokens';
import { setAppearanceMode } from '@/theme/themeStore';
import type { Appearance } from '@/theme/themeTypes';
import { supportsBothAppearances } from '@/theme/themeVariants';
import { semiBoldText } from '@/theme/typography';
import { ChatBackgroundSection } from './ChatBackgroundSection';
import { ColorField } from './ColorField';
import { ContrastNotice } from './ContrastNotice';
import { ColorColumns, Hint, Row, Segmented } from './ThemeControls';
import { ThemeImportModal } from './ThemeImportModal';
import { ThemePreview } from './ThemePreview';
import { THEME_SWATCHES } from './themeDraft';
import { PRESET_ID_PREFIX, presetById, THEME_PRESETS, type ThemePreset } from './themePresets';
import { type ThemeEditor, useThemeEditor } from './useThemeEditor';

const TILE_WIDTH = 176;
const PREVIEW_HEIGHT = 98;

export function ThemeSettingsPanel() {
  const editor = useThemeEditor();
  const [importing, setImporting] = useState(false);
  const { spec, appearance, takeTheme } = editor;
  const chosen = presetById(spec.id);
  return (
    <>
      <SettingsPage
        title={t('settingsUi.theme')}
        subtitle={t('settingsUi.themeSubtitle')}
        testID="screen-settings-theme"
      >
        <AppearanceSection editor={editor} />
        <SettingsSection title={t('settingsUi.presets')}>
          <View style={styles.tiles}>
            {THEME_PRESETS.map((preset) => (
              <PresetTile
                key={preset.spec.id}
                preset={preset}
                appearance={appearance}
                selected={preset === chosen}
                onPress={() => takeTheme(preset.spec)}
              />
            ))}
          </View>
        </SettingsSection>
        <ColorSection editor={editor} />
        <ChatBackgroundSection editor={editor} />
        <SettingsSection title={t('settingsUi.manage')}>
          <View style={styles.buttons}>
            <Button
              label={t('settingsUi.import')}
              variant="secondary"
              size="compact"
              onPress={() => setImporting(true)}
              testID="theme-import"
            />
            <Button
              label={t('settingsUi.exportFile')}
              variant="secondary"
              size="compact"
              onPress={editor.exportFile}
              testID="theme-export-file"
            />
            <Button
              label={t('settingsUi.copyJson')}
              variant="secondary"
              size="compact"
              onPress={editor.copyJson}
              testID="theme-export-clipboard"
            />
            <Button
              label={t('settingsUi.restore')}
              variant="ghost"
              size="compact"
              onPress={editor.restore}
              testID="theme-reset"
            />
          </View>
        </SettingsSection>
        {editor.hasDraft && (
          <View style={styles.save}>
            <Button
              label={t('common.discard')}
              variant="secondary"
              onPress={editor.discard}
              testID="theme-discard"
            />
            <Button label={t('common.save')} onPress={editor.save} testID="theme-save" />
          </View>
        )}
      </SettingsPage>
      <ThemeImportModal visible={importing} onClose={() => setImporting(false)} onImport={takeTheme} />
    </>
  );
}

function AppearanceSection({ editor }: { editor: ThemeEditor }) {
  const preference = useLocalSetting('themePreference');
  const { spec } = editor;
  const appearance = appearanceName(editor.appearance);
  return (
    <SettingsSection title={t('settingsUi.appearance')}>
      <Surface border style={styles.card}>
        <Segmented
          testIDPrefix="theme-appearance"
          options={[
            { key: 'system', label: t('settingsUi.system'), icon: 'contrast-outline' },
            { key: 'light', label: t('settingsUi.light'), icon: 'sunny-outline' },
            { key: 'dark', label: t('settingsUi.dark'), icon: 'moon-outline' },
          ]}
          selected={preference === 'adaptive' ? 'system' : preference}
          onChange={setAppearanceMode}
        />
        <Hint>
          {t('settingsSweep.editingAppearance', { appearance, switchable: supportsBothAppearances(spec) })}
        </Hint>
        {!spec[editor.appearance] && (
          <Surface tone="muted" padding={3} style={styles.missing} testID="theme-missing-variant">
            <Hint lines={4}>{t('settingsSweep.missingAppearance', { name: spec.name, appearance })}</Hint>
            <Button
              label={t('settingsUi.fillVariant')}
              variant="secondary"
              size="compact"
              onPress={editor.fillVariant}
              testID="theme-fill-variant"
            />
          </Surface>
        )}
      </Surface>
    </SettingsSection>
  );
}

function PresetTile({
  preset: { spec, description },
  appearance,
  selected,
  onPress,
}: {
  preset: ThemePreset;
  appearance: Appearance;
  selected: boolean;
  onPress: () => void;
}) {
  const shown = spec[appearance] ? appearance : appearance === 'dark' ? 'light' : 'dark';
  return (
    <PlainPressable
      onPress={onPress}
      aria-label={`${spec.name}. ${description}`}
      aria-selected={selected}
      style={[styles.tile, selected && styles.chosenTile]}
      testID={`theme-preset-${spec.id.slice(PRESET_ID_PREFIX.length)}`}
    >
      <ThemePreview theme={resolveTheme(spec, shown)} height={PREVIEW_HEIGHT} />
      <View style={styles.tileWords}>
        <Text style={styles.tileName}>{spec.name}</Text>
        <Hint>{description}</Hint>
      </View>
    </PlainPressable>
  );
}

function ColorSection({ editor }: { editor: ThemeEditor }) {
  const { spec, appearance, variant, inherited, patch } = editor;
  const swatches = THEME_SWATCHES[appearance];
  return (
    <SettingsSection title={t('settingsSweep.customAppearance', { appearance: appearanceName(appearance) })}>
      <Surface border style={styles.card}>
        <ColorColumns>
          <ColorField
            label={t('settingsUi.accent')}
            value={variant.accent}
            inherited={inherited.accent.base}
            swatches={swatches.accent}
            onChange={(accent) => patch({ accent })}
            onReset={() => patch({ accent: undefined })}
            testID="theme-accent"
          />
          <ColorField
            label={t('settingsUi.background')}
            value={variant.background}
            inherited={inherited.surface}
            swatches={swatches.background}
            onChange={(background) => patch({ background })}
            onReset={() => patch({ background: undefined })}
            testID="theme-background"
          />
          <ColorField
            label={t('settingsUi.foreground')}
            value={variant.foreground}
            inherited={inherited.text}
            swatches={swatches.foreground}
            onChange={(foreground) => patch({ foreground })}
            onReset={() => patch({ foreground: undefined })}
            testID="theme-foreground"
          />
        </ColorColumns>
        {isMacTauri() && (
          <Row title={t('settingsUi.translucent')} subtitle={t('settingsUi.translucentHint')}>
            <Switch
              value={spec.translucentSidebar ?? true}
              onValueChange={editor.setTranslucentSidebar}
              testID="theme-translucent-sidebar"
            />
          </Row>
        )}
        <ContrastNotice spec={spec} appearance={appearance} />
      </Surface>
    </SettingsSection>
  );
}

function appearanceName(appearance: Appearance): string {
  return appearance === 'dark' ? t('settingsUi.dark') : t('settingsUi.light');
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[4] },
  missing: { alignItems: 'flex-start', gap: ui.space[2] },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3] },
  tile: {
    width: TILE_WIDTH,
    // Two fit side by side on phones too.
    maxWidth: '47.9%',
    gap: ui.space[2],
    padding: ui.space[2],
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card + ui.space[2],
    backgroundColor: theme.colors.groupped.card,
  },
  chosenTile: { borderWidth: 2, padding: ui.space[2] - 1, borderColor: theme.colors.accent.base },
  tileWords: { gap: 2, paddingHorizontal: ui.space[1], paddingBottom: ui.space[1] },
  tileName: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[2]) },
  save: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));

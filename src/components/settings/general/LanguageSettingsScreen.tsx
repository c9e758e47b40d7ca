/*
 * Lets the user pick the app's language or leave it to the device. The stored preference is
 * reduced to a supported code or null, which decides the row that is ticked. A press goes through
 * one function that stores the choice and then applies it to the running app.
 */
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { deviceLocales } from '@/platform/deviceLocales';
import { useSettingMutable } from '@/sync/store/settingsHooks';
import {
  getLanguageNativeName,
  type LanguageCode,
  resolveDeviceLanguage,
  SUPPORTED_LANGUAGE_CODES,
  setCurrentLanguage,
  t,
} from '@/text';
import { chosenLanguage } from './appearanceChoices';

export function LanguageSettingsScreen() {
  const [preferred, setPreferred] = useSettingMutable('preferredLanguage');
  const chosen = chosenLanguage(preferred);
  const choose = (language: LanguageCode | null) => {
    // Skips the write if the row is ticked already. The comparison uses the reduced value, so with
    // an unsupported code stored, a press on the automatic row leaves that code as it is. The
    // language is applied in either case.
    if (language !== chosen) setPreferred(language);
    setCurrentLanguage(language);
  };

  // Named in the automatic row even while another language is chosen, so that the user sees what a
  // switch back would give.
  const deviceLanguage = getLanguageNativeName(resolveDeviceLanguage(deviceLocales()));
  return (
    <ItemList testID="screen-settings-language">
      <ItemGroup title={t('settingsLanguage.currentLanguage')} footer={t('settingsLanguage.description')}>
        <LanguageRow
          title={t('settingsLanguage.automatic')}
          subtitle={t('common.withNote', {
            text: t('settingsLanguage.automaticSubtitle'),
            note: deviceLanguage,
          })}
          chosen={chosen === null}
          onPress={() => choose(null)}
          testID="settings-language-auto"
        />
        {SUPPORTED_LANGUAGE_CODES.map((code) => (
          <LanguageRow
            key={code}
            title={getLanguageNativeName(code)}
            chosen={chosen === code}
            onPress={() => choose(code)}
            testID={`settings-language-${code}`}
          />
        ))}
      </ItemGroup>
    </ItemList>
  );
}

/**
 * Takes chosen out of the props, since Item knows that state as selected, and passes the rest on
 * unchanged.
 */
function LanguageRow({
  chosen,
  ...row
}: {
  title: string;
  subtitle?: string;
  chosen: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { text } = useUnistyles().theme.colors;
  return (
    <Item
      {...row}
      icon={<RowIcon name="language-outline" />}
      rightElement={chosen && <Icon name="checkmark" size={20} color={text} />}
      selected={chosen}
      showChevron={false}
    />
  );
}

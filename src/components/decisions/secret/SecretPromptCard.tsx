/**
 * A secret that an agent asks for.
 * STAND-IN: there is no field yet that seals what the user types. The request can be declined, so that the agent goes on.
 */
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { cancelSecretPrompt, type SecretPrompt } from '@/attention/secretPromptStore';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { dockStyles } from '../dockStyles';

type SecretPromptCardProps = {
  prompt: SecretPrompt;
  /** "embedded" lies in a surface that is there already; "inline" in a card that says itself what is to be done. */
  variant?: 'embedded' | 'card' | 'inline';
};

export function SecretPromptCard({ prompt, variant = 'embedded' }: SecretPromptCardProps) {
  const { theme } = useUnistyles();
  const { id, label, purpose } = prompt;
  return (
    <View style={[dockStyles.body, variant === 'card' && dockStyles.card]} testID={`secret-prompt-${id}`}>
      <View style={dockStyles.titleRow}>
        <View style={dockStyles.icon}>
          <Icon name="key-outline" size={18} color={theme.colors.text} />
        </View>
        <View style={dockStyles.words}>
          <Text style={dockStyles.title}>{label}</Text>
          {variant !== 'inline' && purpose !== '' && <Text style={dockStyles.hint}>{purpose}</Text>}
          <Text style={dockStyles.hint}>{t('wobbaUi.notAvailableYet')}</Text>
        </View>
      </View>
      {variant !== 'inline' && (
        <View style={dockStyles.actions}>
          <Button
            label={t('i18nWobba.deny')}
            variant="secondary"
            size="compact"
            action={() => cancelSecretPrompt(prompt)}
            testID="secret-decline"
          />
        </View>
      )}
    </View>
  );
}

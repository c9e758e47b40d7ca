import { Button } from '@/components/ui/Button';
import { t } from '@/text';
import { type LiveRequestKind, quoteCard, quoteLiveRequest } from './inlineChoiceComposerStore';

type QuoteCardButtonProps = {
  sessionId: string;
  cardId: string;
  live?: LiveRequestKind;
  label?: string;
  onQuoted?: () => void;
};

/** Lets the user answer a card in words, from the conversation's composer. */
export function QuoteCardButton({ sessionId, cardId, live, label = '', onQuoted }: QuoteCardButtonProps) {
  const quote = () => {
    if (live) quoteLiveRequest(sessionId, live, cardId, label);
    else quoteCard(sessionId, cardId);
    onQuoted?.();
  };
  return (
    <Button
      label={t('i18nWobba.quoteCard')}
      accessibilityHint={t('i18nWobba.quoteCardHint')}
      variant="ghost"
      size="compact"
      onPress={quote}
      testID={`interaction-quote-${cardId}`}
    />
  );
}

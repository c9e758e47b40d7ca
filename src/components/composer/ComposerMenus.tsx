import { ui } from '@/theme/sizeTokens';
import { AgentInputAutocomplete } from './AgentInputAutocomplete';
import { FloatingSuggestions } from './FloatingSuggestions';
import { SlashCommandMenu } from './SlashCommandMenu';
import type { ComposerMenus as Menus } from './useComposerMenus';

/** The list of commands or suggestions, above the composer that contains it. */
export function ComposerMenus({ menus, topObstruction }: { menus: Menus; topObstruction?: number }) {
  if (!menus.isOpen) return null;
  return (
    <FloatingSuggestions topObstruction={topObstruction}>
      {(maxHeight) =>
        menus.entries.length > 0 ? (
          <SlashCommandMenu
            listId={menus.listId}
            entries={menus.entries}
            selectedIndex={menus.selectedCommand}
            onSelect={menus.choose}
            maxHeight={maxHeight}
          />
        ) : (
          <AgentInputAutocomplete
            listId={menus.listId}
            suggestions={menus.suggestions.map(({ key, component: Row }) => <Row key={key} />)}
            selectedIndex={menus.selectedSuggestion}
            onSelect={menus.choose}
            itemHeight={ui.control.large}
            maxHeight={maxHeight}
          />
        )
      }
    </FloatingSuggestions>
  );
}

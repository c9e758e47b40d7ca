/** Shows all configuration and constants of the platform and the app. */
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { config } from '@/config/appConfig';
import { appConstants } from '@/platform/appConstants';
import { readAppConstantsReport } from './appConstantsReport';
import { JsonViewer } from './JsonViewer';

/**
 * Nothing here subscribes to changes, so the report is rebuilt whenever this component renders and
 * at no other time. The presence of a `value` key, not its content, decides between a plain row
 * and an expandable one. Titles double as React keys, so they must stay unique among the groups
 * and within each group.
 */
export function AppConstantsScreen() {
  return (
    <ItemList testID="screen-dev-app-constants">
      {readAppConstantsReport(appConstants, config).map(({ title, rows }) => (
        <ItemGroup key={title} title={title}>
          {rows.map((row) =>
            'value' in row ? (
              <Item key={row.title} title={row.title} detail={row.value} />
            ) : (
              <JsonViewer key={row.title} title={row.title} data={row.data} defaultExpanded={row.isOpen} />
            ),
          )}
        </ItemGroup>
      ))}
    </ItemList>
  );
}

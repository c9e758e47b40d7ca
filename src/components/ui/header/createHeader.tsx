/** Headers for the screens of the navigation stack. */
import { type NativeStackHeaderProps, router } from 'expo-router';
import type { StyleProp, TextStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from '../Text';
import { DefaultBackButton, Header } from './Header';
import { headerBackFallbackHref, resolveHeaderBack } from './headerBack';

/** The props that the router passes to a header, with two more screen options that its types lack. */
type StackHeaderProps = NativeStackHeaderProps & {
  options: { headerSubtitle?: string; headerSubtitleStyle?: StyleProp<TextStyle> };
};

export function createHeader(props: StackHeaderProps) {
  return props.options.headerShown === false ? null : <StackHeader {...props} />;
}

/** For screens that open from another one: the back button is shown even if the stack holds no screen below. */
export function createDrillDownHeader(props: StackHeaderProps) {
  return props.options.headerShown === false ? null : <StackHeader {...props} alwaysBack />;
}

function StackHeader({
  back,
  options,
  route,
  alwaysBack = false,
}: StackHeaderProps & { alwaysBack?: boolean }) {
  const tintColor = options.headerTintColor;
  const way = resolveHeaderBack({
    hasPrevious: back !== undefined,
    alwaysOffered: alwaysBack,
    hiddenByOptions: options.headerBackVisible === false,
  });
  const goBack = () => {
    // The stack's own `goBack` would close all pages within the screen at once, such as those of the
    // settings.
    if (way === 'back') router.back();
    else router.replace(headerBackFallbackHref(route.name, route.params));
  };
  const slot = { canGoBack: back !== undefined, tintColor };
  return (
    <Header
      title={titleElement(options, route.name)}
      subtitle={options.headerSubtitle}
      headerSubtitleStyle={options.headerSubtitleStyle}
      headerLeft={() =>
        options.headerLeft
          ? options.headerLeft(slot)
          : way !== 'hidden' && (
              <DefaultBackButton label={options.headerBackTitle} tintColor={tintColor} onPress={goBack} />
            )
      }
      headerRight={() => options.headerRight?.(slot)}
      headerStyle={options.headerStyle}
      headerShadowVisible={options.headerShadowVisible}
      headerTransparent={options.headerTransparent}
    />
  );
}

function titleElement(options: StackHeaderProps['options'], routeName: string) {
  const tintColor = options.headerTintColor;
  if (typeof options.headerTitle === 'function') {
    return options.headerTitle({ children: routeName, tintColor });
  }
  const text = options.headerTitle || options.title;
  return (
    !!text && (
      <Text
        accessibilityRole="header"
        numberOfLines={1}
        style={[styles.title, tintColor != null && { color: tintColor }, options.headerTitleStyle]}
      >
        {text}
      </Text>
    )
  );
}

const styles = StyleSheet.create((theme) => ({
  title: {
    ...ui.type.heading,
    ...semiBoldText(),
    flexShrink: 1,
    textAlign: 'left',
    color: theme.colors.header.tint,
  },
}));

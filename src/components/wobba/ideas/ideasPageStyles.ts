import { StyleSheet } from 'react-native-unistyles';

export const ideasPageStyles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.listPage },
}));

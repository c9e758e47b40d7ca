/** A dialog lies in a window of its own, or above the page, and hides the page's toasts. */
import { expect, test } from '@jest/globals';
import { render, screen } from '@testing-library/react-native';
import { createElement } from 'react';
import '@/theme/themeBootstrap';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { showToast } from '@/components/ui/toast/toast';

test('a toast also shows in an open dialog', () => {
  showToast({ title: 'Path copied' });
  render(createElement(WindowLayer, { visible: true, onRequestClose: () => {}, children: null }));
  expect(screen.getByText('Path copied')).toBeTruthy();
});

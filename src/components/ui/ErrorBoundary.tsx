/** Catches the errors of a view that renders what an agent wrote, so that the rest of the screen stays. */
import { Component, type ReactNode } from 'react';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

type ErrorBoundaryProps = {
  /** The data that the children render. After an error, they are rendered again when its identity changes. */
  content: unknown;
  fallback: ReactNode;
  children: ReactNode;
};

type ErrorBoundaryState = { content: unknown; hasFailed: boolean };

export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state = { content: this.props.content, hasFailed: false };

  static getDerivedStateFromProps({ content }: ErrorBoundaryProps, state: ErrorBoundaryState) {
    return Object.is(content, state.content) ? null : { content, hasFailed: false };
  }

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown): void {
    frontendLog(`[ErrorBoundary] a view failed to render: ${errorText(error)}`, 'error');
  }

  override render(): ReactNode {
    return this.state.hasFailed ? this.props.fallback : this.props.children;
  }
}

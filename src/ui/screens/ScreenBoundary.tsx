import { Component, type ComponentType, type ReactNode } from 'react';
import { logError } from '../../core/log';
import { Empty } from '../states/Empty';

/** What stands around a notice that takes a screen's place. */
export type Page = ComponentType<{ children: ReactNode }>;

interface State {
  hasFailed: boolean;
}

/** A screen that can't be drawn says so, and the app around it stays. */
export class ScreenBoundary extends Component<{ page: Page; children: ReactNode }, State> {
  override state: State = { hasFailed: false };

  static getDerivedStateFromError = (): State => ({ hasFailed: true });

  override componentDidCatch(error: unknown): void {
    logError('[ScreenBoundary] A screen could not be drawn:', error);
  }

  override render(): ReactNode {
    const { page: Page, children } = this.props;
    if (!this.state.hasFailed) return children;
    const retry = () => this.setState({ hasFailed: false });
    return (
      <Page>
        <Empty title="页面出错了" buttonText="重试" onButtonPress={retry} />
      </Page>
    );
  }
}

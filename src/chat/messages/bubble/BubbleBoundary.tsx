import { Component, type ReactNode } from 'react';
import { logError } from '../../../core/log';
import { AppText } from '../../../ui';
import type { DisplayMessage } from '../../displayMessage';

interface Props {
  message: DisplayMessage;
  children: ReactNode;
}

interface State {
  message: DisplayMessage;
  hasFailed: boolean;
}

/** A message that can't be drawn shows its text, and the conversation stays open. */
export class BubbleBoundary extends Component<Props, State> {
  override state: State = { message: this.props.message, hasFailed: false };

  /** The list uses a bubble again for another message, which gets its own try. */
  static getDerivedStateFromProps({ message }: Props, state: State): State | null {
    return message === state.message ? null : { message, hasFailed: false };
  }

  static getDerivedStateFromError(): Partial<State> {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown): void {
    logError(`[BubbleBoundary] a ${this.props.message.type} message can't be drawn:`, error);
  }

  override render(): ReactNode {
    const { message, children } = this.props;
    return this.state.hasFailed ? <AppText>{message.content}</AppText> : children;
  }
}

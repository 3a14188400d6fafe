import { parseFileContent, withSafeAddresses } from '../../../core/messages/content';
import type { DisplayMessage } from '../../displayMessage';

export const fileOf = ({ content, extra, isMe, status }: DisplayMessage) =>
  withSafeAddresses(parseFileContent(content, extra), { isUnsent: isMe && status !== 'sent' });

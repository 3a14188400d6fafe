import { FileIcon } from '../../media/views/FileIcon';
import { resolveIcon } from '../../media/views/fileKinds';
import { useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import type { CloudNodeType } from '../records';

interface Props {
  type: CloudNodeType;
  name: string;
  mimeType?: string;
  size?: number;
}

const VIDEO_NAME = /\.(mp4|avi|mov|wmv|flv|mkv|webm|m4v|3gp)$/i;

export function CloudNodeIcon({ type, name, mimeType, size = 30 }: Props) {
  const { action, icon, status } = useAppTheme().colors;
  if (type === 'FOLDER') return <Icon name="folder" size={size} color={status.warning} />;
  if (type === 'DOCUMENT') return <Icon name="file-document" size={size} color={action.accent} />;
  if (resolveIcon(mimeType, name) !== 'unknown') {
    return <FileIcon mimeType={mimeType} fileName={name} size={size} />;
  }
  const isVideo = mimeType?.startsWith('video/') || VIDEO_NAME.test(name);
  return <Icon name={isVideo ? 'file-video' : 'file'} size={size} color={icon.secondary} />;
}

import { useAppTheme } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { type FileKind, resolveIcon } from './fileKinds';

const LOOKS: Record<FileKind, [IconName, 'accent' | 'danger' | 'success' | 'warning' | 'plain']> = {
  image: ['image', 'success'],
  pdf: ['file-pdf-box', 'danger'],
  word: ['file-word-box', 'accent'],
  xls: ['file-excel-box', 'success'],
  ppt: ['file-powerpoint-box', 'warning'],
  zip: ['zip-box', 'warning'],
  txt: ['text-box', 'plain'],
  code: ['code-braces-box', 'plain'],
  file: ['file-document', 'accent'],
  unknown: ['file-question', 'plain'],
};

export function FileIcon(props: { mimeType?: string; fileName?: string; size?: number }) {
  const { status, action, icon } = useAppTheme().colors;
  const [name, role] = LOOKS[resolveIcon(props.mimeType, props.fileName)];
  const color = { ...status, accent: action.accent, plain: icon.secondary }[role];
  return <Icon name={name} size={props.size ?? 50} color={color} />;
}

/** What an avatar shows: which pictures, where, and the tile in place of a missing one. */
import { palette } from '../theme/theme';

/** A group's picture may hold those of several members, separated by commas. */
export function pictureList(uri: string | null | undefined, isGroup: boolean): string[] {
  if (!uri) return [];
  if (!isGroup) return [uri];
  return uri
    .split(',')
    .map(part => part.trim())
    .filter(part => part !== '');
}

/** Up to nine pictures in rows; the last row may be shorter. */
export function gridLayout(pictures: readonly string[], size: number) {
  const shown = pictures.slice(0, 9);
  const columns = shown.length <= 4 ? 2 : 3;
  const rowCount = Math.ceil(shown.length / columns);
  const gap = size / 40;
  const fitting = (count: number) => Math.floor((size - (count - 1) * gap) / count);
  return {
    gap,
    cell: Math.min(fitting(columns), fitting(rowCount)),
    rows: Array.from({ length: rowCount }, (_, row) =>
      shown.slice(row * columns, (row + 1) * columns),
    ),
  };
}

const tileColors = [
  palette.accent,
  palette.success,
  palette.warning,
  palette.danger,
  palette.ink[700],
  palette.accentPressed,
];

/** A name has the same colour on every device. */
export function tileColor(name: string): string | undefined {
  let hash = 0;
  for (let i = 0; i < name.length; i++) hash = (hash * 31 + name.charCodeAt(i)) % 2147483647;
  return tileColors[hash % tileColors.length];
}

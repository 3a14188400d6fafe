const UNITS = ['B', 'KB', 'MB', 'GB'];

/** "1023 B", "1 KB", "1.5 MB". */
export function formatFileSize(bytes: number): string {
  let value = Math.round(bytes);
  let unit = 0;
  for (; value >= 1024 && unit < UNITS.length - 1; unit += 1) value /= 1024;
  return `${Math.round(value * 10) / 10} ${UNITS[unit]}`;
}

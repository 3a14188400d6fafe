/** How a document looks: the same in the preview, in the editor and on the page of a link. */
import { darkColors, type ThemeColors } from '../../ui/theme/colors';

export function documentStyleSheet(colors: ThemeColors): string {
  const { surface, background, text, border, action } = colors;
  // In the dark, black would vanish and navy nearly; on white, what was copied from a dark page.
  const isDark = colors === darkColors;
  const lightness = isDark ? 'max(l, 0.95 - 0.6 * l)' : 'min(l, 4.25 - 4 * l)';
  return `
  html { background: ${surface.primary}; color: ${text.primary}; -webkit-text-size-adjust: 100%; }
  body {
    margin: 0;
    font: 16px/1.65 -apple-system, "Segoe UI", Roboto, Helvetica, Arial, sans-serif;
    /* Older web views know the first only. */
    overflow-wrap: break-word;
    overflow-wrap: anywhere;
  }
  p, ul, ol, pre, blockquote, img, .umo-table-wrap { margin: 0 0 12px; }
  h1, h2, h3, h4, h5, h6 { margin: 20px 0 8px; line-height: 1.4; font-size: 16px; }
  h1 { font-size: 24px; }
  h2 { font-size: 20px; }
  h3 { font-size: 18px; }
  :is(h1, h2, h3, h4, h5, h6):first-child { margin-top: 0; }
  p { white-space: pre-wrap; }
  ul, ol { padding-left: 26px; }
  li p, li ul, li ol { margin-bottom: 4px; }
  ul[data-type="taskList"] { padding-left: 2px; list-style: none; }
  ul[data-type="taskList"] > li { display: flex; }
  ul[data-type="taskList"] > li > div { flex: 1; min-width: 0; margin-left: 8px; }
  input { width: 16px; height: 16px; margin: 0; vertical-align: -2px; accent-color: ${action.accent}; }
  img, video { display: block; max-width: 100%; height: auto; }
  /* Charts, formulas and logos are drawn for white paper. */
  img { background: #fff; color: #1b1e22; }
  a { color: ${action.accent}; }
  /* For older web views, which can't reckon with colours. */
  [style*="--color"] { color: ${isDark ? 'inherit' : 'var(--color)'} !important; }
  @supports (color: oklch(from red l c h)) {
    [style*="--color"] { color: oklch(from var(--color) ${lightness} c h) !important; }
  }
  mark { color: #1b1e22 !important; }
  mark [style*="--color"], [style*="--color"] mark { color: var(--color) !important; }
  blockquote { padding-left: 12px; border-left: 3px solid ${border.strong}; color: ${text.secondary}; }
  code, pre, aside { border-radius: 6px; background: ${background.selected}; }
  code { padding: 2px 4px; font: 14px Menlo, Consolas, monospace; }
  pre, aside { margin-bottom: 12px; padding: 12px; overflow-x: auto; }
  pre code { padding: 0; white-space: pre; }
  :is(td, th, aside) > :last-child { margin-bottom: 0; }
  .umo-table-wrap { max-width: 100%; overflow-x: auto; }
  .umo-node-column { min-width: 0; }
  table { min-width: 100% !important; border-collapse: collapse; }
  td, th { min-width: 72px; padding: 6px 8px; border: 1px solid ${border.default}; vertical-align: top; }
  th { background: ${background.subtle}; text-align: left; }
  .selectedCell { background: ${background.accentSoft}; }
  .ProseMirror-selectednode { outline: 2px solid ${action.accent}; }
  .tiptap.is-empty::before { color: ${text.tertiary}; }
`;
}

import { openCardUrl } from '../../core/navigation/navigation';
import { HtmlView } from '../../platform/pages/htmlView';
import { useAppTheme } from '../../ui';
import { documentStyleSheet } from './styleSheet';

const POLICY =
  "default-src 'none'; img-src https: data:; media-src https:; style-src 'unsafe-inline'; font-src data:";

/** The server's drawing of a document, in a page that runs no script. */
export function CloudDocumentHtmlPreview({ html }: { html: string }) {
  const { name, colors } = useAppTheme();
  const page = `<!doctype html><html lang="zh-CN"><head><meta charset="utf-8">
    <meta name="viewport" content="width=device-width,initial-scale=1,maximum-scale=1">
    <meta http-equiv="Content-Security-Policy" content="${POLICY}">
    <style>${documentStyleSheet(colors)} html { color-scheme: ${name}; } * { scrollbar-width: none; } body { padding: 16px; }</style>
    </head><body>${html}</body></html>`;
  return <HtmlView title="文档预览" html={page} onLink={openCardUrl} />;
}

/** What a scanned text is. Anybody can print a code: nothing but a web address or a number opens. */

/** The first of these that a text holds decides, wherever it stands. */
const KINDS = ['login', 'group', 'customer', 'user'] as const;

/** One of the app's own codes, "vey://kind/value". */
export interface QrLink {
  kind: (typeof KINDS)[number];
  /** Up to the end of its line, as it stands. */
  value: string;
}

export function parseQrLink(text: string): QrLink | undefined {
  for (const kind of KINDS) {
    const value = new RegExp(`vey://${kind}/(.+)`).exec(text)?.[1];
    if (value) return { kind, value };
  }
  return undefined;
}

export type ExternalContent =
  | { kind: 'url'; content: string; host: string; isHttps: boolean }
  | { kind: 'tel'; content: string; telUri: string }
  | { kind: 'text'; content: string };

export function classifyExternalContent(text: string): ExternalContent {
  const content = text.trim();
  if (/^https?:\/\/\S+$/i.test(content)) {
    const host = /\/\/([^/?#]*)/.exec(content)?.[1] ?? '';
    return { kind: 'url', content, host, isHttps: /^https/i.test(content) };
  }
  const number = (/^tel:([\d+\s()-]+)$/i.exec(content) ?? /^(1[3-9]\d{9})$/.exec(content))?.[1];
  if (number) return { kind: 'tel', content, telUri: `tel:${number.replace(/[\s()-]/g, '')}` };
  return { kind: 'text', content };
}

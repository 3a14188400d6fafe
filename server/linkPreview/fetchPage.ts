/** Fetches a page that a user has named, without letting them look into the service's own network. */
import { lookup } from 'node:dns/promises';
import { once } from 'node:events';
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import { BlockList, isIPv6 } from 'node:net';

interface Limits {
  /** Asked for the IP address of the page, and of every page that it redirects to. */
  mayReach(address: string): boolean;
  redirects: number;
}

const TIME_LIMIT = 5_000;
/** A page describes itself at its start. */
const MOST_BYTES = 256 * 1024;

export async function fetchPage(
  url: URL,
  { mayReach, redirects }: Limits,
  signal = AbortSignal.timeout(TIME_LIMIT),
): Promise<{ url: URL; html: string }> {
  const reply = await get(url, mayReach, signal);
  try {
    const { statusCode = 0, headers } = reply;
    if (statusCode >= 300 && statusCode < 400 && headers.location && redirects > 0) {
      const next = new URL(headers.location, url);
      return await fetchPage(next, { mayReach, redirects: redirects - 1 }, signal);
    }
    const type = headers['content-type'] ?? '';
    if (statusCode !== 200 || !type.includes('html')) throw new Error('No page');
    const bytes = await startOf(reply);
    // Many Chinese pages name their encoding only in their own head.
    const charset = charsetIn(type) ?? charsetIn(bytes.toString('latin1', 0, 1024));
    return { url, html: new TextDecoder(charset).decode(bytes) };
  } finally {
    reply.destroy();
  }
}

const charsetIn = (text: string) => /charset=["']?([\w-]+)/i.exec(text)?.[1];

async function get(
  url: URL,
  mayReach: Limits['mayReach'],
  signal: AbortSignal,
): Promise<IncomingMessage> {
  const client = { 'http:': http, 'https:': https }[url.protocol];
  if (!client) throw new Error('No web address');
  const found = await Promise.race([
    lookup(url.hostname.replace(/^\[|\]$/g, '')),
    // A look-up takes no signal.
    once(signal, 'abort').then(() => Promise.reject(signal.reason)),
  ]);
  if (!mayReach(found.address)) throw new Error('No public address');
  const request = client.get(url, {
    signal,
    agent: false,
    headers: { Accept: 'text/html' },
    // The address that was checked: asked again, the name might lead to another.
    lookup: (_name, { all }, answer) =>
      all ? answer(null, [found]) : answer(null, found.address, found.family),
  });
  // Once the reply has begun, reading it reports what goes wrong.
  request.on('error', () => {});
  const [reply] = await once(request, 'response');
  return reply;
}

async function startOf(reply: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of reply) {
    chunks.push(chunk);
    size += chunk.length;
    if (size >= MOST_BYTES) break;
  }
  return Buffer.concat(chunks);
}

export const isPublicAddress = (address: string): boolean =>
  isIPv6(address)
    ? WORLDWIDE.check(address, 'ipv6') && !RESERVED.check(address, 'ipv6')
    : !RESERVED.check(address, 'ipv4');

/** What lies outside is local, or an IPv4 address in disguise. */
const WORLDWIDE = networks('2000::/3');

const RESERVED = networks(
  ...['0.0.0.0/8', '10.0.0.0/8', '100.64.0.0/10', '127.0.0.0/8', '169.254.0.0/16'],
  ...['172.16.0.0/12', '192.0.0.0/24', '192.168.0.0/16', '198.18.0.0/15', '224.0.0.0/3'],
  // Tunnels to IPv4 addresses.
  ...['2001::/32', '2002::/16'],
);

function networks(...ranges: string[]): BlockList {
  const list = new BlockList();
  for (const range of ranges) {
    const [start = '', bits] = range.split('/');
    list.addSubnet(start, Number(bits), isIPv6(start) ? 'ipv6' : 'ipv4');
  }
  return list;
}

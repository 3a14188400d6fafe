import { runInNewContext } from 'node:vm';
import { credentialScript, forgetScript } from './credentials';

function storage() {
  const entries: Record<string, string> = {};
  return {
    entries,
    setItem: (key: string, value: string) => Object.assign(entries, { [key]: value }),
    removeItem: (key: string) => delete entries[key],
  };
}

/** Runs the script as a page of this address does, and gives what is in its storage then. */
function visit(address: string, script: string, replaced: object = {}) {
  const [localStorage, sessionStorage] = [storage(), storage()];
  const { protocol, origin } = new URL(address);
  const console = { log: jest.fn(), error: jest.fn() };
  const page = { self: { origin }, URL, localStorage, sessionStorage, console, ...replaced };
  runInNewContext(script, { ...page, location: { protocol, origin } });
  return { local: localStorage.entries, session: sessionStorage.entries };
}

const script = credentialScript('https://Approval.example:443/start?a=1', {
  saasToken: 'a"</script>b',
  tenantId: '1001',
});

test('pages of the opening origin find the token, others nothing', () => {
  const { local, session } = visit('https://approval.example/other', script);
  expect(local).toMatchObject({ token: 'a"</script>b', Authorization: 'Bearer a"</script>b' });
  expect(Number(local.uni_id_token_expired)).toBeGreaterThan(Date.now() + 7_100_000);
  expect(session).toEqual({ token: 'a"</script>b', saasToken: 'a"</script>b', tenantId: '1001' });

  for (const other of ['http://approval.example', 'https://approval.example.evil.example']) {
    expect(visit(other, script)).toEqual({ local: {}, session: {} });
  }
});

test('a page that passes itself off as another finds nothing', () => {
  const origin = 'https://approval.example';
  class FalseURL {
    origin = 'https://evil.example';
  }
  for (const replaced of [{ self: { origin } }, { URL: FalseURL }]) {
    expect(visit('https://evil.example', script, replaced)).toEqual({ local: {}, session: {} });
  }
});

test('a token can not end the script element that the script stands in', () => {
  expect(script).not.toContain('</script');
});

test('after a sign-out nothing of them is left', () => {
  const { local } = visit('https://approval.example', `${script}${forgetScript}`);
  expect(local).toEqual({});
});

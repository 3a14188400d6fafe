import { judgeRequest } from './agentPage';

test.each([
  ['HTTPS://PC.example:8443/chat', 'page'],
  ['https://pc.example/chat', 'browser'],
  ['https://pc.example:8443@evil.example/', 'browser'],
  ['quibex-agent://reconnect', 'reconnect'],
  ['tel:10086', 'system'],
])('%s goes to: %s', (url, verdict) => {
  expect(judgeRequest(url, 'https://pc.example:8443/a/?ticket=1')).toBe(verdict);
});

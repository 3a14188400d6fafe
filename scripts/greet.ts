import { addressesInNetwork, EVERY_ADDRESS } from '../server/network';
import { PASSWORD, SIGN_IN_PEOPLE } from '../server/seed';
import type { Service } from '../server/service';

/** Says where the phones are and who can sign in. */
export function greet({ httpUrl, httpUrls, imPort }: Service): void {
  console.log(`
  澄语 is running. Each address is a phone of its own:

${httpUrls.map(address => `    ${address.replace(EVERY_ADDRESS, 'localhost')}`).join('\n')}
${forRealPhones(new URL(httpUrl), imPort)}
  These people can sign in, with the password ${PASSWORD}:

${SIGN_IN_PEOPLE.map(({ name, phone }) => `    ${name}  ${phone}`).join('\n')}

  SMS codes and captcha answers are shown here. Ctrl+C stops it.
`);
}

/** By number, since the service answers to no name. Nothing where only this machine reaches it. */
function forRealPhones({ hostname, port }: URL, imPort: number): string {
  const settings = addressesInNetwork(hostname).map(
    address => `    export EXPO_PUBLIC_LOCAL_SERVICE=${address}:${port}:${imPort}`,
  );
  if (settings.length === 0) return '';
  return `\n  For a real phone, build the app with this machine's address in the phone's network:\n\n${settings.join('\n')}\n`;
}

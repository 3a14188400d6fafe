import { PASSWORD, SIGN_IN_PEOPLE } from '../server/seed';

/** Says where the phones are and who can sign in. */
export function greet(addresses: readonly string[]): void {
  console.log(`
  澄语 is running. Each address is a phone of its own:

${addresses.map(address => `    ${address}`).join('\n')}

  These people can sign in, with the password ${PASSWORD}:

${SIGN_IN_PEOPLE.map(({ name, phone }) => `    ${name}  ${phone}`).join('\n')}

  SMS codes and captcha answers are shown here. Ctrl+C stops it.
`);
}

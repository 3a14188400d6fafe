/** Characters. The app's fields end where the service would refuse what is typed. */

export const LONGEST_TEXT = 20_000;
/** Of people, companies, departments and sensitive words. */
export const LONGEST_NAME = 64;
/** Of a group: each member's phone asks for those of all its groups at once. */
export const LONGEST_ANNOUNCEMENT = 1_000;
/** Of an event: calendars ask for those of a whole month at once. */
export const LONGEST_DESCRIPTION = 10_000;
/** With all that belongs to it. */
export const LONGEST_MESSAGE = 500_000;
/** Of a message: what it quotes and whom it mentions needs room too. */
export const LONGEST_TYPED = 480_000;
/** It travels in an address, in which a character can take nine. */
export const LONGEST_SEARCH = 500;

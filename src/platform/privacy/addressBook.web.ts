import type { AddressBook } from './addressBook.types';

/** A browser has none. */
export const addressBook: AddressBook | null = null;

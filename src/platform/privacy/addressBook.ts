import { Contact, ContactField, getPermissionsAsync, requestPermissionsAsync } from 'expo-contacts';
import type { AddressBook } from './addressBook.types';

export const addressBook: AddressBook | null = {
  async access() {
    const { granted, canAskAgain } = await getPermissionsAsync();
    if (granted) return 'granted';
    return canAskAgain ? 'undecided' : 'denied';
  },

  requestAccess: async () => (await requestPermissionsAsync()).granted,

  async read() {
    const { FULL_NAME, GIVEN_NAME, PHONES } = ContactField;
    const contacts = await Contact.getAllDetails([FULL_NAME, GIVEN_NAME, PHONES]);
    return contacts.map(({ fullName, givenName, phones }) => ({
      name: fullName || givenName || '',
      phone: phones?.[0]?.number ?? '',
    }));
  },
};

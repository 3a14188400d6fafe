export interface PhoneContact {
  /** Empty when the contact has none. */
  name: string;
  /** The first number, as the person wrote it down; empty when there is none. */
  phone: string;
}

export interface AddressBook {
  /** Asks nobody. Access to some contacts only counts as granted. */
  access(): Promise<'granted' | 'denied' | 'undecided'>;
  /** Resolves to whether it is granted now. */
  requestAccess(): Promise<boolean>;
  read(): Promise<PhoneContact[]>;
}

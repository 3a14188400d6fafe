interface WifiNetwork {
  ssid?: string;
  /** The access point's address: six pairs of hexadecimal digits. */
  bssid?: string;
}

export interface Wifi {
  /** A network's name tells where one is, so phones give it only to who may know the position. */
  needsLocationPermission: boolean;
  /** Asked afresh. Null on any other kind of connection, and where the phone keeps it to itself. */
  current(): Promise<WifiNetwork | null>;
}

/**
 * Where the seeded company works. Browsers pretend to be there, as far as they can't tell. The map
 * opens there too: whoever founds a company and takes that place can clock in.
 */
export const OFFICE = {
  position: { latitude: 39.908823, longitude: 116.39747 },
  wifi: { ssid: 'Chengyu-Office', bssid: 'a4:5e:60:12:08:c1' },
};

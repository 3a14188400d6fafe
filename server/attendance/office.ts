/** Where the seeded company works. Browsers pretend to be there, as far as they can't tell. */
export const OFFICE = {
  position: { latitude: 31.2304, longitude: 121.4737 },
  wifi: { ssid: 'Chengyu-Office', bssid: 'a4:5e:60:12:08:c1' },
};

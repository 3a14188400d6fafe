declare const setDeviceZone: (zone: string) => void;

/** Until the next call, or the end of the test file. */
export const travelTo = (zone: string) => setDeviceZone(zone);

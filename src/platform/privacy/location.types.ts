/** Degrees. */
export interface Coordinates {
  latitude: number;
  longitude: number;
}

export interface LocationService {
  /** One exact fix, or one that is at most `maxAge` old. Rejects when none comes in time (ms). */
  current(options: { timeout: number; maxAge: number }): Promise<Coordinates>;
  /** Null where the device knows none. */
  addressOf(place: Coordinates): Promise<string | null>;
}

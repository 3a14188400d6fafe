/** Degrees. */
export interface Coordinates {
  latitude: number;
  longitude: number;
}

export interface LocationService {
  /** One exact fix, or one that is at most `maxAge` old. Rejects when none comes in time (ms). */
  current(options: { timeout: number; maxAge: number }): Promise<Coordinates>;
  /** Leads to the phone's own switch where that is off. Resolves to whether a position may come. */
  switchOn(): Promise<boolean>;
  /** Whether `current` would answer without a question to the person. */
  isAllowed(): Promise<boolean>;
  /** The person lets the app know only about where the phone is. */
  isRough(): Promise<boolean>;
  /** Null where the device knows none. */
  addressOf(place: Coordinates): Promise<string | null>;
}

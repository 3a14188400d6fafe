import type { Coordinates } from '../privacy/location.types';

/** A street map that fills its parent. Plain values only: on a phone they cross into a web view. */
export interface MapProps {
  /** Of a tile, with {z}, {x} and {y}. */
  tileUrl: string;
  /** As the app around it is. */
  isDark?: boolean;
  /** The map moves there when this changes. */
  center: Coordinates;
  marker?: Coordinates & { title: string };
  /** Where the person is. */
  dot?: Coordinates;
  /** The person has moved or tapped the map, and it has come to rest around this. */
  onSettle?(center: Coordinates): void;
}

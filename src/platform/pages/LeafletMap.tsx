'use dom';

/** A plain component in a browser; for a phone the bundler makes a page in a web view of it. */
import 'leaflet/dist/leaflet.css';
import * as leaflet from 'leaflet';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Coordinates } from '../privacy/location.types';
import type { MapProps } from './map.types';

/** `dom` sets up the web view. */
export default function LeafletMap(props: MapProps & { dom?: { scrollEnabled: boolean } }) {
  const { tileUrl, isDark, center, marker, dot, onSettle } = props;
  const box = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<leaflet.Map>();

  const start = useEffectEvent(() => pointOf(center));
  const isPicking = useEffectEvent(() => onSettle !== undefined);
  const settle = useEffectEvent((moved: leaflet.Map) => {
    if (isCentredOn(moved, center)) return;
    const { lat, lng } = moved.getCenter().wrap();
    onSettle?.({ latitude: lat, longitude: lng });
  });
  useEffect(() => {
    if (!box.current) return;
    const created = leaflet.map(box.current, { ...OPTIONS, center: start() });
    const streets = leaflet.tileLayer(tileUrl).addTo(created);
    // What failed without a network stays grey otherwise.
    const drawAgain = () => void streets.redraw();
    addEventListener('online', drawAgain);
    created.on('moveend', () => settle(created));
    created.on('click', ({ latlng }) => isPicking() && created.panTo(latlng));
    setMap(created);
    return () => {
      removeEventListener('online', drawAgain);
      created.remove();
    };
  }, [tileUrl]);

  const { latitude, longitude } = center;
  useEffect(() => {
    if (map && !isCentredOn(map, { latitude, longitude })) {
      map.panTo([latitude, longitude], { duration: 0.5 });
    }
  }, [map, latitude, longitude]);

  useMarker(map, DOT, dot);
  useMarker(map, PIN, marker);

  return (
    <>
      <style>{isDark ? FOCUS_RING + NIGHT : FOCUS_RING}</style>
      <div ref={box} role="application" aria-label="地图" style={FILL} />
    </>
  );
}

function useMarker(
  map: leaflet.Map | undefined,
  icon: leaflet.DivIcon,
  { latitude, longitude, title }: Partial<MapProps['marker']> = {},
) {
  useEffect(() => {
    if (!map || latitude === undefined || longitude === undefined) return;
    const added = leaflet.marker([latitude, longitude], { icon, title, keyboard: false });
    added.addTo(map);
    return () => void added.remove();
  }, [map, icon, latitude, longitude, title]);
}

const pointOf = ({ latitude, longitude }: Coordinates) => leaflet.latLng(latitude, longitude);

/** A map rests on whole pixels. */
const isCentredOn = (map: leaflet.Map, place: Coordinates) =>
  map.project(map.getCenter().wrap()).distanceTo(map.project(pointOf(place))) < 2;

const OPTIONS: leaflet.MapOptions = {
  zoom: 16,
  minZoom: 13,
  maxZoom: 18,
  zoomControl: false,
  attributionControl: false,
  // What stands under a pin in the middle stays there.
  scrollWheelZoom: 'center',
  doubleClickZoom: 'center',
  touchZoom: 'center',
};

/**
 * Its layers count their heights among themselves, not against what the screen lays over it. Older web
 * views don't know `inset`.
 */
const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, zIndex: 0 } as const;

/** The tiles would cover the map's own. */
const FOCUS_RING = `.leaflet-container:focus-visible::after {
  content: ''; position: absolute; inset: 0; z-index: 1000; pointer-events: none;
  outline: inherit; outline-offset: -2px;
}`;

/** Streets are drawn for the day, on a light ground until they come. */
const NIGHT = `.leaflet-container { background: none; }
.leaflet-tile-pane { filter: invert(0.9) hue-rotate(180deg); }`;

const picture = (size: [number, number], iconAnchor: [number, number], drawing: string) =>
  leaflet.divIcon({
    className: '',
    iconSize: size,
    iconAnchor,
    html: `<svg width="${size[0]}" height="${size[1]}">${drawing}</svg>`,
  });

const PIN = picture(
  [28, 38],
  [14, 38],
  '<path d="M14 38C7 29 0 22 0 14a14 14 0 0 1 28 0c0 8-7 15-14 24Z" fill="#d92d20"/><circle cx="14" cy="14" r="5" fill="#fff"/>',
);

const DOT = picture(
  [20, 20],
  [10, 10],
  '<circle cx="10" cy="10" r="8" fill="#339cff" stroke="#fff" stroke-width="3"/>',
);

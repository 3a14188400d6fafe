/** Tiles, static maps in the forms of both providers, and addresses. */
import { asNumber } from '../../src/core/read';
import type { Coordinates } from '../../src/platform/privacy/location.types';
import { createTurns } from '../beside/turns';
import type { Feature } from '../feature';
import { toPng } from '../pictures';
import { Refusal } from '../replies';
import { addressOf, drawCity, pixelOf, type View } from './city';

const TILE = 256;
const ZOOMS = { least: 13, most: 18 };
const SIDES = { least: 1, most: 1024 };

/** Nothing is drawn before its turn: a large part of the city takes a while, and anybody may ask. */
const inTurn = createTurns(2);

export const maps = (): Feature => ({
  pages(site) {
    site.get('/map/tiles/:zoom/:x/:y', request => {
      const zoom = within(request.req.param('zoom'), ZOOMS);
      const edge = (name: 'x' | 'y') =>
        TILE * within(request.req.param(name), { least: 0, most: 2 ** zoom });
      return picture({ left: edge('x'), top: edge('y'), width: TILE, height: TILE, zoom });
    });

    site.get('/map/v3/staticmap', request => {
      const { location, size = '', zoom } = request.req.query();
      return staticMap(placeOf(location?.split(',').reverse()), size.split('*'), zoom);
    });

    site.get('/map/maps/api/staticmap', request => {
      const { center, size = '', zoom } = request.req.query();
      return staticMap(placeOf(center?.split(',')), size.split('x'), zoom);
    });

    site.get('/map/address', request =>
      request.text(addressOf(placeOf(request.req.query('location')?.split(',').reverse()))),
    );
  },
});

function staticMap(place: Coordinates, size: string[], wantedZoom: string | undefined) {
  const zoom = within(wantedZoom, ZOOMS);
  const [width, height] = [within(size[0], SIDES), within(size[1], SIDES)];
  const { x, y } = pixelOf(place, zoom);
  const pin = `<g transform="translate(${width / 2} ${height / 2})">
    <path d="M0 0C-5-7-10-12-10-18a10 10 0 0 1 20 0C10-12 5-7 0 0Z" fill="#d92d20"/>
    <circle cy="-18" r="4" fill="#fff"/></g>`;
  return picture({ left: x - width / 2, top: y - height / 2, width, height, zoom }, pin);
}

async function picture(view: View, above = ''): Promise<Response> {
  const size = `width="${view.width}" height="${view.height}"`;
  const draw = () =>
    `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${drawCity(view)}${above}</svg>`;
  return new Response(await inTurn(async () => toPng(draw(), { scale: 2 })), {
    headers: { 'Content-Type': 'image/png', 'Cache-Control': 'max-age=2592000' },
  });
}

const placeOf = ([latitude, longitude]: string[] = []): Coordinates => ({
  latitude: within(latitude, { least: -90, most: 90 }),
  longitude: within(longitude, { least: -180, most: 180 }),
});

function within(text: string | undefined, { least, most }: { least: number; most: number }) {
  const value = asNumber(text);
  if (value === undefined || value < least || value > most) {
    throw new Refusal('000400', '参数错误', 400);
  }
  return value;
}

/**
 * What a feature says of its screens. Each has a `routes.ts` with their names, parameters and
 * headers, and app/routes.ts puts them together. Parameters are ids and plain values: pages and
 * pushes open screens too, with whatever they like.
 */
import type { ComponentType } from 'react';
import { asText, type Fields } from '../read';

/** Every feature adds its own to `ReactNavigation.RootParamList`. */
export type RouteName = keyof ReactNavigation.RootParamList;
export type RouteParams = { [Name in RouteName]: ReactNavigation.RootParamList[Name] };

/** What a route's screen gets as its properties. */
export type ScreenProps<Name extends RouteName> = NonNullable<RouteParams[Name]>;

export type Routes<Name extends RouteName> = {
  [Key in Name]: [RouteParams[Key]] extends [undefined]
    ? Omit<Route<object>, 'read'>
    : Route<ScreenProps<Key>> & Required<Pick<Route<ScreenProps<Key>>, 'read'>>;
};

export interface Route<Params> {
  /** Without a title the screen draws its own header. */
  title?: string | { of(params: Params): string }['of'];
  presentation?: 'fullScreenModal' | 'transparentModal';
  animation?: 'fade' | 'slide_from_right';
  /** Whether a swipe from the edge goes back. */
  gestureEnabled?: false;
  /**
   * What it shows and saves belongs to the company that the user works in: when that changes, the
   * screen begins anew, and nothing that was entered for the one reaches the other.
   */
  isOfCompany?: true;
  /**
   * Drawn anew it would end a call or a transfer, or lose what was entered in a web page or picked: after
   * a journey it stays as it is.
   */
  isKept?: true;
  /** Its code is loaded as soon as the app is idle, so that it opens at once. */
  isMainRoad?: true;
  /** Takes the parameters from what came; null when there is nothing to show. */
  read?(given: Fields): Params | null;
  load(): Promise<ComponentType<Params>>;
}

/** A `read` for parameters that are all texts: `texts(['groupId'], ['name'])`. */
export const texts =
  <Needed extends string, Optional extends string = never>(
    needed: readonly Needed[],
    optional: readonly Optional[] = [],
  ) =>
  (given: Fields) => {
    if (needed.some(name => asText(given[name]) === undefined)) return null;
    const read = [...needed, ...optional].map(name => [name, asText(given[name])]);
    return Object.fromEntries(read) as Record<NoInfer<Needed>, string> &
      Partial<Record<NoInfer<Optional>, string>>;
  };

import { queryOptions, useQuery } from '@tanstack/react-query';
import { queryClient } from '../../core/query/queryClient';
import type { Coordinates } from '../../platform/privacy/location.types';
import { reverseGeocode } from './places';

const addressQuery = ({ latitude, longitude }: Coordinates, asksMap = false) =>
  queryOptions({
    queryKey: ['address', latitude, longitude, asksMap],
    queryFn: () => reverseGeocode(latitude, longitude, { asksMap }),
  });

/** Of this very place, however late the answers for earlier ones come. */
export const useAddress = (place: Coordinates, { asksMap = false } = {}) =>
  useQuery(addressQuery(place, asksMap)).data;

/** For whoever is done before it shows. Takes seconds at most, and never rejects. */
export const addressAt = (place: Coordinates) => queryClient.fetchQuery(addressQuery(place));

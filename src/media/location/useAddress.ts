import { useQuery } from '@tanstack/react-query';
import type { Coordinates } from '../../platform/privacy/location.types';
import { reverseGeocode } from './places';

/** Of this very place, however late the answers for earlier ones come. */
export const useAddress = ({ latitude, longitude }: Coordinates, { asksMap = false } = {}) =>
  useQuery({
    queryKey: ['address', latitude, longitude, asksMap],
    queryFn: () => reverseGeocode(latitude, longitude, { asksMap }),
  }).data;

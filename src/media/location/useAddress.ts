import { useQuery } from '@tanstack/react-query';
import type { Coordinates } from '../../platform/privacy/location.types';
import { reverseGeocode } from './places';

/** Of this very place, however late the answers for earlier ones come. */
export const useAddress = ({ latitude, longitude }: Coordinates) =>
  useQuery({
    queryKey: ['address', latitude, longitude],
    queryFn: () => reverseGeocode(latitude, longitude),
  }).data;

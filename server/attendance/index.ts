import type { Context } from '../context';
import type { Feature } from '../feature';
import { addAdminRoutes } from './adminRoutes';
import { openBooks } from './books';
import { addClockRoutes } from './clockRoutes';
import { seedAttendance } from './seed';

export function attendance(context: Context): Feature {
  const books = openBooks(context);
  return {
    saasApi(api) {
      addClockRoutes(api, context, books);
      addAdminRoutes(api, context, books);
    },
    seed: seed => seedAttendance(context, books, seed),
  };
}

import { Hono } from 'hono';
import type { Service } from '../server/service';

/** Tells which route would answer, as "GET /api/task/:id", without carrying anything out. */
export function routeFinder({ routes }: Service) {
  const router = new Hono();
  for (const { method, path } of routes) {
    router.on(method, path, request => request.text(`${method} ${path}`));
  }
  return async (method: string, address: string): Promise<string | undefined> => {
    const reply = await router.request(address, { method });
    return reply.ok ? reply.text() : undefined;
  };
}

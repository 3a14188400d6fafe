import type { EmptyPageProps } from './emptyPage.types';

/** A browser's frames keep their data only as long as the app's own page is open. */
export const EmptyPage = (_: EmptyPageProps) => null;

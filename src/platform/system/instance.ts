/** One running app has the database to itself. On a phone the system sees to that. */
export async function claimInstance(_onWaiting: () => void): Promise<void> {}

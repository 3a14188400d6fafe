/** Words for the user: the server's where it gave some. */
export function getAuthErrorMessage(error: unknown, fallback: string): string {
  return (error instanceof Error && error.message.trim()) || fallback;
}

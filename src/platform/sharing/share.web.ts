export async function shareText(content: { title: string; message: string }): Promise<boolean> {
  if (!navigator.share) return false;
  // It rejects when the person closes the sheet.
  await navigator.share({ title: content.title, text: content.message }).catch(() => {});
  return true;
}

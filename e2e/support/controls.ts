/** Finding things as a person does: by what they say. */
import type { Page } from '@playwright/test';

type Words = string | RegExp;

export const button = (phone: Page, name: Words) =>
  phone.getByRole('button', { name, exact: true });

/** One after the other. A screen leaves once, however often its button is pressed meanwhile. */
export async function press(phone: Page, ...names: Words[]): Promise<void> {
  for (const [at, name] of names.entries()) {
    const next = button(phone, name);
    const leaving = name === names[at + 1] ? await next.elementHandle() : null;
    await next.click();
    await leaving?.waitForElementState('hidden');
  }
}

/** Where a dialog or a newer row has a button of the same name as what lies before it. */
export const pressLast = (phone: Page, name: Words) => button(phone, name).last().click();

export const answer = (phone: Page, name: string) =>
  phone.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();

/** By mouse, where a list stands at its top. */
export async function pullDown(phone: Page): Promise<void> {
  await phone.mouse.move(200, 300);
  await phone.mouse.down();
  await phone.mouse.move(200, 500, { steps: 5 });
  await phone.mouse.up();
}

/** Screens that lie below keep their texts, hidden. */
export const shown = (phone: Page, text: Words) =>
  phone.getByText(text, { exact: true }).filter({ visible: true });

/** The same for a part of a text. */
export const saying = (phone: Page, text: Words) => phone.getByText(text).filter({ visible: true });

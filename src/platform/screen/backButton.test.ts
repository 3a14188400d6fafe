/**
 * Its own button passes over what a page adds to the history with no press since the last step.
 * Playwright's step back does not.
 */
class Browser {
  private readonly listeners = new Map<string, (event: { key?: string }) => void>();
  private entries: { state: unknown; isPassedOver?: boolean }[] = [
    { state: 'another site' },
    { state: null },
  ];
  private place = 1;
  private isAsked = false;

  get state() {
    return this.entries[this.place]?.state;
  }

  addEventListener(type: string, listener: () => void): void {
    this.listeners.set(type, listener);
  }

  pushState(state: unknown): void {
    const before = this.entries.slice(0, this.place + 1);
    for (const entry of before.slice(1)) entry.isPassedOver ||= !this.isAsked;
    this.entries = [...before, { state }];
    this.place += 1;
  }

  click(): void {
    this.isAsked = true;
    for (const entry of this.entries) entry.isPassedOver = false;
    this.listeners.get('click')?.({});
  }

  pressBack(): void {
    const behind = this.entries.slice(0, this.place);
    this.go(behind.findLastIndex(({ isPassedOver }) => !isPassedOver) - this.place);
  }

  go(steps: number): void {
    this.place += steps;
    this.isAsked = false;
    if (this.place > 0) this.listeners.get('popstate')?.({});
  }
}

test('each press on the browser’s back button is a step in the app, and the last leaves it', async () => {
  const browser = new Browser();
  Object.assign(globalThis, { window: browser, history: browser });
  const { onBackPress } = await import('./backButton.web');
  const steps = ['我的', '设置', '消息通知'];
  onBackPress(() => steps.length > 1 && steps.pop() !== undefined);
  browser.click();
  browser.pressBack();
  browser.pressBack();
  expect(steps).toEqual(['我的']);
  expect(browser.state).not.toBe('another site');
  browser.pressBack();
  expect(browser.state).toBe('another site');
});

/** The app's end of the line to the editor page. */
import { createStore } from 'zustand';
import { logDebug } from '../../core/log';
import { asList } from '../../core/read';
import type { UmoDocument } from '../document/umo';
import type { ContentChange, FromPage, PageState, ToPage } from './pageMessages';

export interface PageListener {
  onChange(contentJson: UmoDocument): void;
  onShown(): void;
  /** The page can make no document of the content. */
  onRefused(): void;
  /** A change was not made, for this reason. */
  onLimit(reason: string): void;
  onLink(address: string): void;
}

/** Milliseconds. A long document takes too long to draw and to keep at every key. */
const QUIET = 300;
const LONGEST_UNTOLD = 2_000;
const PATIENCE = 5_000;

export class PageBridge {
  /** For the toolbar; null until the page has a document. */
  readonly state = createStore<PageState | null>()(() => null);
  /** What the listener doesn't know yet. */
  private untold?: { content: UmoDocument; since: number };
  private quietTimer?: ReturnType<typeof setTimeout>;
  private isReady = false;
  private content?: UmoDocument;
  /** Documents that the page has not answered to. Until then it speaks of the one before. */
  private onTheirWay = 0;
  private settings: ToPage[] = [];
  private lastQuestion = 0;
  private readonly questions = new Map<number, (content?: UmoDocument) => void>();

  constructor(
    private readonly post: (text: string) => void,
    private readonly listener: () => PageListener,
  ) {}

  /** Whether the page may know keys that the app doesn't. */
  get isBehind(): boolean {
    return this.untold !== undefined || this.questions.size > 0;
  }

  send(message: ToPage): void {
    if (this.isReady) this.post(JSON.stringify(message));
  }

  configure(editable: boolean, styleSheet: string): void {
    this.settings = [
      { type: 'set-style', payload: styleSheet },
      { type: 'set-editable', payload: editable },
    ];
    for (const setting of this.settings) this.send(setting);
  }

  /** What has just come from the page is not sent back: that would move the cursor. */
  show(content: UmoDocument): void {
    if (content === this.content) return;
    logDebug('[CloudEditorWebView] setting content');
    this.content = content;
    this.forgetQuestions();
    this.sendContent();
  }

  private sendContent(): void {
    if (!this.isReady || !this.content) return;
    this.onTheirWay += 1;
    this.send({ type: 'set-content', payload: this.content });
  }

  /** Nothing when the page has no document, or is given another meanwhile. */
  getContent(): Promise<UmoDocument | undefined> {
    if (!this.state.getState()) return Promise.resolve(undefined);
    this.lastQuestion += 1;
    const messageId = this.lastQuestion;
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.questions.delete(messageId);
        reject(new Error('get-json timed out'));
      }, PATIENCE);
      this.questions.set(messageId, content => {
        clearTimeout(timer);
        this.questions.delete(messageId);
        resolve(content);
      });
      this.send({ type: 'get-json', payload: messageId });
    });
  }

  receive = (text: string): void => {
    // The page is our own, and no document can speak through it.
    const message: FromPage = JSON.parse(text);
    switch (message.type) {
      case 'editor-ready':
        // Also a second time, when the system has ended the page's process.
        this.isReady = true;
        this.deliver();
        this.forgetQuestions();
        for (const setting of this.settings) this.send(setting);
        this.onTheirWay = 0;
        this.sendContent();
        break;
      case 'content-shown':
        this.onTheirWay -= 1;
        this.listener().onShown();
        break;
      case 'content-refused':
        this.onTheirWay -= 1;
        this.state.setState(null, true);
        this.listener().onRefused();
        break;
      case 'content-update':
        if (this.onTheirWay === 0) this.takeChange(message.payload);
        break;
      case 'change-refused':
        this.listener().onLimit(message.payload);
        break;
      case 'stateUpdate':
        this.state.setState(message.payload, true);
        break;
      case 'send-json-back':
        this.take(message.payload.messageId, message.payload.content);
        break;
      case 'link-pressed':
        this.listener().onLink(message.payload);
    }
  };

  /** Their answers would be of a document that is gone. */
  forgetQuestions(): void {
    clearTimeout(this.quietTimer);
    this.untold = undefined;
    for (const answer of this.questions.values()) answer();
  }

  /** At once, what the listener would hear when the typing pauses. */
  deliver(): void {
    clearTimeout(this.quietTimer);
    if (!this.untold) return;
    const { content } = this.untold;
    this.untold = undefined;
    this.content = content;
    // Nothing of the text itself: logs are read by others than its readers.
    logDebug('[CloudEditorWebView] onChange triggered');
    this.listener().onChange(content);
  }

  private take(messageId: number, content: UmoDocument): void {
    const answer = this.questions.get(messageId);
    if (!answer) return;
    const isKnown = JSON.stringify(content) === JSON.stringify(this.content);
    this.untold = isKnown ? undefined : { content, since: Date.now() };
    this.deliver();
    answer(this.content);
  }

  private takeChange({ from, to = Number.POSITIVE_INFINITY, blocks }: ContentChange): void {
    const { content = this.content, since = Date.now() } = this.untold ?? {};
    if (!content) return;
    const before = asList(content.content);
    const after = [...before.slice(0, from), ...blocks, ...before.slice(to)];
    this.untold = { content: { ...content, content: after }, since };
    const wait = Math.min(QUIET, since + LONGEST_UNTOLD - Date.now());
    clearTimeout(this.quietTimer);
    this.quietTimer = setTimeout(() => this.deliver(), wait);
  }
}

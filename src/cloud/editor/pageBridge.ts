/** The app's end of the line to the editor page. */
import { createStore } from 'zustand';
import { logDebug } from '../../core/log';
import type { UmoDocument } from '../document/umo';
import type { FromPage, PageState, ToPage } from './pageMessages';

export interface PageListener {
  onChange(contentJson: UmoDocument): void;
  onShown(): void;
  /** The page can make no document of the content. */
  onRefused(): void;
  onLink(address: string): void;
}

/** Milliseconds. A long document takes too long to fetch it at every key. */
const QUIET = 300;
const LONGEST_UNREAD = 2_000;
const PATIENCE = 5_000;

export class PageBridge {
  /** For the toolbar; null until the page has a document. */
  readonly state = createStore<PageState | null>()(() => null);
  /** When the first change came that has not been fetched yet. */
  private unreadSince?: number;
  private quietTimer?: ReturnType<typeof setTimeout>;
  private isReady = false;
  private content?: UmoDocument;
  private settings: ToPage[] = [];
  private lastQuestion = 0;
  private readonly questions = new Map<number, (content?: UmoDocument) => void>();

  constructor(
    private readonly post: (text: string) => void,
    private readonly listener: () => PageListener,
  ) {}

  /** Whether the page may know keys that the app doesn't. */
  get isBehind(): boolean {
    return this.unreadSince !== undefined || this.questions.size > 0;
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
    this.send({ type: 'set-content', payload: content });
  }

  /** Nothing when the page has no document, or is given another meanwhile. */
  getContent(): Promise<UmoDocument | undefined> {
    clearTimeout(this.quietTimer);
    this.unreadSince = undefined;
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
        this.forgetQuestions();
        for (const setting of this.settings) this.send(setting);
        if (this.content) this.send({ type: 'set-content', payload: this.content });
        break;
      case 'content-shown':
        this.listener().onShown();
        break;
      case 'content-refused':
        this.state.setState(null, true);
        this.listener().onRefused();
        break;
      case 'content-update':
        this.fetchWhenQuiet();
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
    this.unreadSince = undefined;
    for (const answer of this.questions.values()) answer();
  }

  private take(messageId: number, content: UmoDocument): void {
    const answer = this.questions.get(messageId);
    if (!answer) return;
    const text = JSON.stringify(content);
    const willEmit = text !== JSON.stringify(this.content);
    // Nothing of the text itself: logs are read by others than its readers.
    logDebug('[CloudEditorWebView] onChange triggered', { contentLength: text.length, willEmit });
    if (willEmit) {
      this.content = content;
      this.listener().onChange(content);
    }
    answer(this.content);
  }

  private fetchWhenQuiet(): void {
    this.unreadSince ??= Date.now();
    const wait = Math.min(QUIET, this.unreadSince + LONGEST_UNREAD - Date.now());
    clearTimeout(this.quietTimer);
    // Whoever needs the text asks again, and tells when that fails too.
    this.quietTimer = setTimeout(() => this.getContent().catch(() => {}), wait);
  }
}

/** One open document: makes the requests, feeds their outcomes to its state and keeps its drafts. */
import { createStore } from 'zustand';
import { CloudApiError } from '../../auth/http/http';
import { explain, isRefusal, RefusedError } from '../../core/errors';
import { logDebug, logWarn } from '../../core/log';
import type { CloudDocumentApi, CloudPlace } from '../cloudDocumentApi';
import { parseUmoDocument, type UmoDocument } from '../document/umo';
import { STALE_REVISION } from '../records';
import type { CloudDocumentAiUpdate } from './aiUpdates';
import { type CopyApi, copyMaker } from './copies';
import { adoptUnnamedDrafts, type CloudDraft, getCloudDrafts, saveCloudDrafts } from './drafts';
import {
  applyEvent,
  draftsOf,
  type EditorEvent,
  type EditorMode,
  type EditorState,
  isStoredAs,
  openedState,
  type Writing,
  writingOf,
} from './editorState';

export interface Surroundings {
  nodeId: string;
  /** Where the document lies, if whoever opened it has said so. */
  place?: CloudPlace;
  draftKey: string;
  api: Pick<CloudDocumentApi, 'getContent' | 'saveContent'> & CopyApi;
  /** The document with the very last key in it; nothing while no editor page is open. */
  readPage(): Promise<UmoDocument | undefined>;
  tell(text: string): void;
}

/** Milliseconds for which the button says that it has saved. */
const SUCCESS_SHOWN = 2_000;

const SAVE_LOG = '[useCloudAutosave]';
const trace = (step: string) => logDebug(`${SAVE_LOG} ${step}`);

/** By draft key. A save may end after its screen has closed and the document is open again. */
const openSessions = new Map<string, EditorSession>();

interface Opening {
  /** Until it has loaded there is nothing to edit, to save or to keep. */
  document?: EditorState;
  loadError?: unknown;
  /** Drafts of a document that the server doesn't give out any more. */
  stranded?: readonly CloudDraft[];
}

export class EditorSession {
  readonly store = createStore<Opening>()(() => ({}));
  private isOpen = false;
  private saving?: Promise<void>;
  /** A save that got no reply, and may have arrived. */
  private unanswered?: Writing;
  private hasToldOfLostDraft = false;
  private successTimer?: ReturnType<typeof setTimeout>;

  private readonly makeCopy: ReturnType<typeof copyMaker>;

  constructor(private readonly around: Surroundings) {
    this.makeCopy = copyMaker(around.api, around.place);
  }

  /** Returns the function that closes it. The drafts are on the device at any moment. */
  open(): () => void {
    const { draftKey } = this.around;
    this.isOpen = true;
    openSessions.set(draftKey, this);
    if (!this.document) void this.load();
    return () => {
      this.isOpen = false;
      if (openSessions.get(draftKey) === this) openSessions.delete(draftKey);
      clearTimeout(this.successTimer);
    };
  }

  get document(): EditorState | undefined {
    return this.store.getState().document;
  }

  async load(): Promise<void> {
    const { draftKey } = this.around;
    this.store.setState({ loadError: undefined, stranded: undefined });
    try {
      const { writing, safeHtml } = await this.fetchStored();
      await adoptUnnamedDrafts(draftKey).catch(error =>
        logWarn('[CloudEditor] not adopted', error),
      );
      const drafts = await getCloudDrafts(draftKey);
      const document = openedState(writing, safeHtml, drafts);
      trace('initializeContent called');
      this.store.setState({ document });
      if (document.offered.length < drafts.length) this.keepDrafts(document);
    } catch (loadError) {
      logWarn('[CloudEditor] load failed', loadError);
      const isFinal = isRefusal(loadError);
      this.store.setState({
        loadError,
        stranded: isFinal ? await getCloudDrafts(draftKey) : undefined,
      });
    }
  }

  private async fetchStored(): Promise<{ writing: Writing; safeHtml: string }> {
    const { api, nodeId } = this.around;
    const { revision, title, safeHtml = '', ...stored } = await api.getContent(nodeId);
    const contentJson = parseUmoDocument(stored.contentJson);
    if (!contentJson) throw new RefusedError('文档打开失败');
    return { writing: { contentJson, revision, title }, safeHtml };
  }

  /** Colleagues write too. What nobody has changed here becomes what they have made of it. */
  async refresh(): Promise<void> {
    const { revision: from, isUnsaved = true } = this.document ?? {};
    if (isUnsaved || from === undefined) return;
    try {
      const { writing, safeHtml } = await this.fetchStored();
      if (writing.revision === from) return;
      await this.takeLastKeys();
      this.apply({ type: 'refreshed', from, by: writing, safeHtml });
    } catch (error) {
      logWarn('[CloudEditor] not refreshed', error);
    }
  }

  edit = (contentJson: UmoDocument) => {
    trace('updateContent called (no auto-save)');
    this.apply({ type: 'edited', contentJson });
  };
  rename = (title: string) => this.apply({ type: 'renamed', title });
  dismissDraft = () =>
    this.document ? this.apply({ type: 'draftDismissed' }) : void this.leaveStranded();

  /** Takes the last keys from the page. False when it doesn't answer, which has then been told. */
  async catchUp(): Promise<boolean> {
    try {
      await this.takeLastKeys();
      return true;
    } catch (error) {
      logWarn('[CloudEditor] the page did not answer', error);
      this.around.tell('无法读取编辑器内容，请重试');
      return false;
    }
  }

  private async takeLastKeys(): Promise<void> {
    const contentJson = await this.around.readPage();
    if (contentJson) this.edit(contentJson);
  }

  async chooseMode(mode: EditorMode): Promise<void> {
    if (mode === 'preview' && !(await this.catchUp())) return;
    this.apply({ type: 'modeChosen', mode });
    await (mode === 'preview' ? this.flush() : this.refresh());
  }

  /** Also what has not changed. */
  async save(): Promise<void> {
    if (await this.catchUp()) await this.flush({ isForced: true });
  }

  async restoreDraft(): Promise<void> {
    if (await this.catchUp()) this.apply({ type: 'draftRestored', now: Date.now() });
  }

  /** Resolves to the copy's node. */
  async saveAsCopy() {
    await this.catchUp();
    const { document, stranded = [] } = this.store.getState();
    const [writing = document] = stranded;
    if (!writing) throw new Error('nothing to copy');
    const copy = await this.makeCopy(writing);
    if (document) this.apply({ type: 'copied', writing });
    else await this.leaveStranded();
    const { place, tell } = this.around;
    const isBeside = copy.spaceId === place?.spaceId && copy.parentId === place.parentId;
    tell(isBeside ? '副本已保存在原文档旁边' : '副本已保存到个人空间');
    return copy;
  }

  /** The first of them has been seen to. */
  private async leaveStranded(): Promise<void> {
    const stranded = this.store.getState().stranded?.slice(1) ?? [];
    this.store.setState({ stranded });
    await saveCloudDrafts(this.around.draftKey, stranded);
  }

  async takeAiUpdate(update: CloudDocumentAiUpdate): Promise<void> {
    if (update.nodeId !== this.around.nodeId) return;
    if (!this.document) return this.load();
    await this.catchUp();
    this.apply({ type: 'rewritten', by: update, now: Date.now() });
    this.around.tell('AI 已更新文档');
    await this.draw(update);
  }

  /** A server need not send its drawing along: then it is asked for. */
  private async draw(saved: { revision: string; safeHtml?: string }): Promise<void> {
    const { api, nodeId } = this.around;
    const drawn = saved.safeHtml ? saved : await api.getContent(nodeId).catch(() => undefined);
    if (drawn)
      this.apply({ type: 'drawn', revision: drawn.revision, safeHtml: drawn.safeHtml ?? '' });
  }

  /** One save at a time: a second waits, and then sends what is still unsaved. */
  private async flush({ isForced = false } = {}): Promise<void> {
    const { document } = this;
    if (!document) return trace('flush skipped - no content');
    if (this.saving) {
      trace('flush skipped - already saving');
      return this.saving.then(() => this.flush());
    }
    if (!isForced && !document.isUnsaved) return trace('flush skipped - content already saved');
    trace('flush starting save...');
    this.saving = this.send(document).finally(() => {
      this.saving = undefined;
    });
    return this.saving;
  }

  private async send(document: EditorState): Promise<void> {
    const { api, nodeId, tell } = this.around;
    let sent = writingOf(document);
    clearTimeout(this.successTimer);
    this.apply({ type: 'saveBegan' });
    try {
      sent = await this.afterUnanswered(sent);
      this.unanswered = sent;
      const saved = await api.saveContent(nodeId, {
        expectedRevision: sent.revision,
        contentJson: JSON.stringify(sent.contentJson),
        title: sent.title,
      });
      this.unanswered = undefined;
      this.apply({ type: 'saved', sent, revision: saved.revision });
      void this.draw(saved);
      trace('save succeeded');
      tell('保存成功');
      if (!this.isOpen) return;
      this.successTimer = setTimeout(() => this.apply({ type: 'successShown' }), SUCCESS_SHOWN);
    } catch (error) {
      logWarn(`${SAVE_LOG} save failed`, error);
      const words = explain(error, '保存失败，请检查网络后重试');
      const isRefused = error instanceof RefusedError;
      if (isRefused) this.unanswered = undefined;
      const isConflict = error instanceof CloudApiError && error.code === STALE_REVISION;
      const refusal = isConflict ? '文档已在其他设备更新' : isRefused ? words : undefined;
      this.apply({ type: 'saveFailed', sent, isConflict, refusal });
      // A refusal has its banner.
      if (!isRefused || !this.isOpen) tell(words);
      if (isConflict) await this.refresh();
    }
  }

  /** If that save has arrived, the next builds on it: it must not be taken for somebody else's. */
  private async afterUnanswered(next: Writing): Promise<Writing> {
    const { unanswered: sent, around } = this;
    if (sent?.revision !== next.revision) return next;
    const { revision, title, ...stored } = await around.api.getContent(around.nodeId);
    const contentJson = parseUmoDocument(stored.contentJson);
    if (!contentJson || !isStoredAs(sent, { contentJson, revision, title })) return next;
    this.apply({ type: 'foundStored', sent, revision });
    return { ...next, revision };
  }

  private apply(event: EditorEvent): void {
    const before = this.document;
    if (!before) return;
    const document = applyEvent(before, event);
    this.store.setState({ document });
    if (KEPT.some(name => document[name] !== before[name])) this.keepDrafts(document);
  }

  private keepDrafts(document: EditorState): void {
    const { draftKey, tell } = this.around;
    if (!this.isOpen && openSessions.has(draftKey)) return;
    saveCloudDrafts(draftKey, draftsOf(document, Date.now())).catch(error => {
      logWarn('[CloudEditor] the draft was not kept', error);
      if (!this.hasToldOfLostDraft) tell('草稿无法存到本机，离开前请先保存');
      this.hasToldOfLostDraft = true;
    });
  }
}

/** What the drafts are made of. */
const KEPT = ['contentJson', 'title', 'revision', 'isUnsaved', 'offered'] as const;

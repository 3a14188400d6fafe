import { CloudApiError } from '../../auth/http/http';
import { HttpError, NoReplyError } from '../../auth/http/restClient';
import { keyValue } from '../../platform/storage/keyValue';
import type { UmoDocument } from '../document/umo';
import { normalizeDocument, normalizeNode, STALE_REVISION } from '../records';
import { cloudDraftKey, findCloudDrafts, getCloudDrafts } from './drafts';
import { EditorSession, type Surroundings } from './editorSession';

jest.mock('../../core/log');

const saying = (text: string): UmoDocument => ({ type: 'doc', text });

/** A server with one document, and the editor page. */
class World {
  stored = { text: 'first', title: '计划', revision: 5 };
  /** By id, also those in the bin. */
  copies = new Map<string, string>();
  /** Whether the reply to a save has the new drawing. */
  drawsAtOnce = true;
  /** Whether the person may put something beside the document. */
  isFolderOpen = true;
  told: string[] = [];
  line: 'up' | 'down' | 'loses replies' | 'breaks within a copy' = 'up';
  isDeleted = false;
  /** Typed, and not yet reported by the page. */
  inPage?: string;
  pageAnswers = true;
  private gate: Promise<void> | undefined;
  private close = () => {};
  editor!: EditorSession;

  async open(userId = 'zhang'): Promise<void> {
    this.close();
    this.editor = new EditorSession({
      nodeId: '1',
      place: { spaceId: 'team', parentId: 'minutes' },
      draftKey: cloudDraftKey('1001', userId, '1'),
      api: this.api,
      readPage: async () => {
        if (!this.pageAnswers) throw new Error('timed out');
        const typed = this.inPage;
        this.inPage = undefined;
        return typed === undefined ? undefined : saying(typed);
      },
      tell: text => this.told.push(text),
    });
    this.close = this.editor.open();
    await settled();
  }

  leave = () => this.close();
  type = (text: string) => this.editor.edit(saying(text));

  otherSaves(text: string): void {
    this.stored = { ...this.stored, text, revision: this.stored.revision + 1 };
  }

  assistantWrites(text: string): Promise<void> {
    this.otherSaves(text);
    const { title, revision } = this.stored;
    const update = { nodeId: '1', contentJson: saying(text), title, revision: String(revision) };
    return this.editor.takeAiUpdate(update);
  }

  /** Requests wait until the returned function is called. */
  hold(): () => Promise<unknown> {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.gate = promise;
    return () => {
      resolve();
      return settled();
    };
  }

  private reply() {
    const { text, ...rest } = this.stored;
    return normalizeDocument({
      ...rest,
      // Not letter by letter what was sent.
      contentJson: text && JSON.stringify({ text, attrs: null, type: 'doc' }),
      safeHtml: text,
    });
  }

  private async reach(): Promise<void> {
    await this.gate;
    if (this.line === 'down') throw new NoReplyError('offline');
  }

  private refuseIfDeleted(): void {
    if (this.isDeleted) throw new CloudApiError('000404', '内容不存在或已被删除');
  }

  private api: Surroundings['api'] = {
    getContent: async () => {
      await this.reach();
      // Some servers tell it by the status alone.
      if (this.isDeleted) throw new HttpError(404, '');
      return this.reply();
    },
    createFolder: async ({ spaceId, parentId }) => {
      await this.reach();
      if (spaceId && !this.isFolderOpen) throw new CloudApiError('000403', '你没有编辑权限');
      const id = `copy ${this.copies.size}`;
      this.copies.set(id, 'empty');
      if (this.line === 'breaks within a copy') this.line = 'down';
      return normalizeNode({ id, spaceId: spaceId || 'own', parentId });
    },
    deleteNode: () => this.reach(),
    permanentlyDelete: id => this.reach().then(() => this.copies.delete(id)),
    saveContent: async (nodeId, { expectedRevision, contentJson, title }) => {
      await this.reach();
      const { text } = JSON.parse(contentJson);
      if (!this.copies.has(nodeId)) this.refuseIfDeleted();
      if (this.copies.has(nodeId)) this.copies.set(nodeId, `${title}: ${text}`);
      else if (expectedRevision !== String(this.stored.revision)) {
        throw new CloudApiError(STALE_REVISION);
      } else this.stored = { text, title, revision: this.stored.revision + 1 };
      if (this.line === 'loses replies') throw new NoReplyError('timeout');
      const { safeHtml, ...reply } = this.reply();
      return this.drawsAtOnce ? { ...reply, safeHtml } : reply;
    },
  };

  get outcome() {
    const { contentJson, offered, ...rest } = this.editor.document ?? {};
    return {
      ...rest,
      server: this.stored.text,
      serverTitle: this.stored.title,
      copies: [...this.copies.values()],
      told: this.told,
      shown: contentJson?.text,
      offered: offered?.map(draft => draft.contentJson.text),
    };
  }
}

const settled = () => new Promise(resolve => setTimeout(resolve));

const STORIES: [string, (world: World) => Promise<unknown>, Partial<World['outcome']>][] = [
  [
    'the preview first takes the last keys from the page, and saves them',
    async world => {
      await world.editor.chooseMode('edit');
      world.inPage = 'last keys';
      await world.editor.chooseMode('preview');
    },
    { server: 'last keys', previewHtml: 'last keys', mode: 'preview', save: 'saved' },
  ],
  [
    'the preview shows what was saved, also when the reply has no drawing of it',
    async world => {
      world.drawsAtOnce = false;
      world.type('mine');
      await world.editor.chooseMode('preview');
      await settled();
    },
    { previewHtml: 'mine' },
  ],
  [
    'a new document can be written, also where the server has no text of it yet',
    async world => {
      world.stored = { text: '', title: '新文档', revision: 0 };
      await world.open();
      world.type('mine');
      await world.editor.save();
    },
    { server: 'mine' },
  ],
  [
    'a page that does not answer stays open',
    async world => {
      await world.editor.chooseMode('edit');
      world.pageAnswers = false;
      await world.editor.chooseMode('preview');
    },
    { mode: 'edit' },
  ],
  [
    'without a change the preview saves nothing',
    world => world.editor.chooseMode('preview'),
    { revision: '5', save: 'idle' },
  ],
  [
    'a new title alone is saved',
    async world => {
      world.editor.rename(' 新计划 ');
      await world.editor.chooseMode('preview');
    },
    { serverTitle: '新计划' },
  ],
  [
    'what is typed during a save is saved after it',
    async world => {
      const release = world.hold();
      world.type('one');
      void world.editor.save();
      await settled();
      world.type('two');
      void world.editor.chooseMode('preview');
      await settled();
      await release();
    },
    { server: 'two', revision: '7', isUnsaved: false },
  ],
  [
    'a colleague’s text comes when editing begins, and is written on',
    async world => {
      world.otherSaves('theirs');
      await world.editor.chooseMode('edit');
      expect(world.outcome).toMatchObject({ mode: 'edit', shown: 'theirs' });
      world.type('theirs and mine');
      await world.editor.save();
    },
    { server: 'theirs and mine', hasConflict: false },
  ],
  [
    'saving what nobody has changed here is no conflict with what a colleague has',
    async world => {
      await world.editor.chooseMode('edit');
      world.otherSaves('theirs');
      await world.editor.save();
    },
    { server: 'theirs', shown: 'theirs', hasConflict: false, save: 'idle' },
  ],
  [
    'editing waits for no colleague’s text, which then replaces no key',
    async world => {
      const release = world.hold();
      world.otherSaves('theirs');
      void world.editor.chooseMode('edit');
      expect(world.outcome.mode).toBe('edit');
      world.inPage = 'mine';
      await release();
    },
    { shown: 'mine', isUnsaved: true, revision: '5' },
  ],
  [
    'leaving keeps a draft, and restoring it does not use it up',
    async world => {
      world.type('mine');
      await world.open();
      await world.editor.restoreDraft();
      expect(world.outcome).toMatchObject({ mode: 'edit', shown: 'mine', offered: [] });
      await world.open();
    },
    { server: 'first', offered: ['mine'] },
  ],
  [
    'a draft is not offered to another account',
    async world => {
      world.type('mine');
      await world.open('li');
    },
    { offered: [] },
  ],
  [
    'a draft of an older version, which did not keep whose it is, is offered to who opens its document',
    async world => {
      const draft = { contentJson: saying('old'), revision: '5', title: '计划', updatedAt: 1 };
      await keyValue.setItem('cloud-doc-draft:1001:current-user:1', JSON.stringify(draft));
      expect(await findCloudDrafts('1001', 'li')).toEqual([]);
      await world.open();
      expect(await findCloudDrafts('1001', 'zhang')).toEqual([{ nodeId: '1', title: '计划' }]);
    },
    { offered: ['old'] },
  ],
  [
    'an outdated draft becomes a copy, and leaves the newer text alone',
    async world => {
      world.type('mine');
      world.otherSaves('theirs');
      await world.open();
      await world.editor.restoreDraft();
      await world.editor.save();
      expect(world.outcome.hasConflict).toBe(true);
      await world.editor.saveAsCopy();
      await world.open();
    },
    {
      server: 'theirs',
      copies: ['计划（副本）: mine'],
      offered: [],
      told: ['副本已保存在原文档旁边'],
    },
  ],
  [
    'a copy that may not lie beside its original lies in one’s own space, and says so',
    async world => {
      world.type('mine');
      world.isFolderOpen = false;
      await world.editor.saveAsCopy();
    },
    { copies: ['计划（副本）: mine'], told: ['副本已保存到个人空间'] },
  ],
  [
    'what is typed while the copy is made stays a draft of the original',
    async world => {
      world.type('mine');
      const release = world.hold();
      const copying = world.editor.saveAsCopy();
      await settled();
      world.type('mine and more');
      await release();
      await copying;
      await world.open();
    },
    { copies: ['计划（副本）: mine'], offered: ['mine and more'] },
  ],
  ...[false, true].map((isReopened): (typeof STORIES)[number] => [
    `what was written into a deleted document becomes a copy${isReopened ? ', also when it opens again' : ''}`,
    async world => {
      world.type('mine');
      world.isDeleted = true;
      await world.editor.save();
      expect(world.outcome.refusal).toBe('内容不存在或已被删除');
      if (isReopened) await world.open();
      await world.editor.saveAsCopy();
      expect(await getCloudDrafts(cloudDraftKey('1001', 'zhang', '1'))).toEqual([]);
    },
    { copies: ['计划（副本）: mine'] },
  ]),
  [
    'a draft of a deleted document can be thrown away',
    async world => {
      world.type('mine');
      world.isDeleted = true;
      await world.open();
      world.editor.dismissDraft();
      await settled();
      expect(await getCloudDrafts(cloudDraftKey('1001', 'zhang', '1'))).toEqual([]);
    },
    { copies: [] },
  ],
  [
    'a copy that broke off leaves no empty document beside the next',
    async world => {
      world.type('mine');
      world.line = 'breaks within a copy';
      await expect(world.editor.saveAsCopy()).rejects.toThrow();
      await settled();
      world.line = 'up';
      await world.editor.saveAsCopy();
      await settled();
    },
    { copies: ['计划（副本）: mine'] },
  ],
  [
    'a save whose reply was lost leaves no draft to offer',
    async world => {
      world.type('mine');
      world.line = 'loses replies';
      await world.editor.save();
      await world.open();
    },
    { shown: 'mine', offered: [] },
  ],
  [
    'a document that did not load can neither be saved nor spoil its draft',
    async world => {
      world.type('mine');
      world.line = 'down';
      await world.open();
      world.type('');
      await world.editor.save();
      world.line = 'up';
      await world.editor.load();
    },
    { server: 'first', offered: ['mine'] },
  ],
  [
    'writing on past an offer keeps both texts until each is answered',
    async world => {
      world.type('old');
      await world.open();
      world.type('new');
      await world.open();
      expect(world.outcome.offered).toEqual(['new', 'old']);
      world.editor.dismissDraft();
      await world.open();
    },
    { offered: ['old'] },
  ],
  [
    'a save that ends after its screen has closed leaves the next one’s draft alone',
    async world => {
      const release = world.hold();
      world.type('one');
      void world.editor.save();
      await settled();
      void world.hold()();
      await world.open();
      world.type('two');
      await release();
      await world.open();
    },
    { server: 'one', offered: ['two'] },
  ],
  [
    'the assistant’s text takes the place of unsaved keys, which are offered',
    async world => {
      world.inPage = 'mine';
      await world.assistantWrites('rewritten');
    },
    { shown: 'rewritten', previewHtml: 'rewritten', isUnsaved: false, offered: ['mine'] },
  ],
  [
    'a colleague’s save right after the assistant’s is not overwritten',
    async world => {
      const release = world.hold();
      void world.assistantWrites('rewritten');
      await settled();
      world.otherSaves('theirs');
      await release();
      world.type('mine');
      await world.editor.save();
    },
    { server: 'theirs', shown: 'mine', hasConflict: true },
  ],
  ...[false, true].map((hasColleagueSaved): (typeof STORIES)[number] => [
    `after a save whose reply was lost, ${hasColleagueSaved ? 'a colleague’s text is a' : 'the own text is no'} conflict`,
    async world => {
      world.line = 'loses replies';
      world.type('arrived');
      await world.editor.save();
      world.line = 'down';
      world.type('more');
      await world.editor.save();
      world.line = 'up';
      if (hasColleagueSaved) world.otherSaves('theirs');
      await world.editor.save();
    },
    { server: hasColleagueSaved ? 'theirs' : 'more', hasConflict: hasColleagueSaved },
  ]),
  [
    'a device without room for the draft says so, once',
    async world => {
      const full = jest.spyOn(keyValue, 'setItem').mockRejectedValue(new Error('full'));
      world.type('one');
      world.type('two');
      await settled();
      full.mockRestore();
    },
    { told: ['草稿无法存到本机，离开前请先保存'] },
  ],
];

test.each(STORIES)('%s', async (_, story, outcome) => {
  await keyValue.clear();
  const world = new World();
  await world.open();
  await story(world);
  world.leave();
  expect(world.outcome).toMatchObject(outcome);
});

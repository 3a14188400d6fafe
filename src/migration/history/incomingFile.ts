import { logWarn } from '../../core/log';
import { isHttpUrl } from '../../core/webAddress';
import { files } from '../../platform/storage/files';
import type { FileWriter } from '../../platform/storage/files.types';
import { joined } from '../../platform/system/bytes';
import { DownloadStatus, fileCacheDAO } from '../../storage';
import { execute } from '../../storage/database/sqliteService';
import {
  cacheDirectoryOf,
  STAGING_DIRECTORY,
  withExtension,
} from '../../storage/fileCache/cacheTree';
import { copyOf } from '../../storage/fileCache/fileCacheManager';
import { computeFileHash, EMPTY_HASH } from '../wire/checksum';
import { fromBase64, isTooLarge, LONGEST_TEXT, SLICE_BYTES } from '../wire/fileText';
import type { MigrationFileMeta } from '../wire/packets';

/** A file on its way into the cache. It gets there whole or not at all, under a name made here. */
export class IncomingFile {
  private hash = EMPTY_HASH;
  private characters = 0;
  private bytes = 0;
  private isSpoilt = false;
  private unwritten: Uint8Array[] = [];
  private writtenBytes = 0;

  private constructor(
    readonly meta: MigrationFileMeta,
    private readonly path: string,
    private readonly writer: FileWriter,
  ) {}

  static async prepare(meta: MigrationFileMeta): Promise<IncomingFile | 'present' | 'refused'> {
    const { url, fileType, size, md5 } = meta;
    if (!isHttpUrl(url) || !/^([0-9a-f]{8})?$/.test(md5)) return 'refused';
    const record = await fileCacheDAO.getByUrl(url);
    const copy = copyOf(record);
    if (copy && (await files.exists(copy))) return 'present';
    if (isTooLarge(size)) return 'refused';

    const path = `${STAGING_DIRECTORY}/migrate_${md5}_${Date.now()}.tmp`;
    const file = new IncomingFile(meta, path, await files.openWriter(path));
    try {
      if (!record) await fileCacheDAO.insert({ url, file_type: fileType, file_size: size });
      await setStatus(url, DownloadStatus.DOWNLOADING);
      return file;
    } catch (error) {
      await file.abandon();
      throw error;
    }
  }

  /** A chunk that can't be taken spoils the file; the source hears of it at the file's end. */
  async append(text: string): Promise<void> {
    this.characters += text.length;
    this.isSpoilt ||= this.characters > LONGEST_TEXT;
    if (this.isSpoilt) return;
    try {
      const bytes = fromBase64(text);
      this.hash = computeFileHash(text, this.hash);
      this.bytes += bytes.length;
      this.unwritten.push(bytes);
      if (this.bytes - this.writtenBytes >= SLICE_BYTES) await this.write();
    } catch (error) {
      logWarn('[Migration] A chunk was not written:', error);
      this.isSpoilt = true;
    }
  }

  /** False when it was abandoned instead. */
  async commit(): Promise<boolean> {
    const { url, fileType, md5 } = this.meta;
    const name = `${Date.now()}_${Math.random().toString(36).slice(2, 8)}`;
    const place = `${cacheDirectoryOf(fileType)}/${withExtension(name, url)}`;
    try {
      if (this.isSpoilt || (md5 && md5 !== this.hash)) {
        throw new Error('It is not what was announced');
      }
      await this.write();
      await this.writer.close();
      await files.move(this.path, place);
      await fileCacheDAO.updateLocalPath(url, place, this.bytes);
      return true;
    } catch (error) {
      logWarn('[Migration] A file was discarded:', error);
      await files.remove(place).catch(() => {});
      await this.abandon();
      return false;
    }
  }

  /** Never rejects. The cache downloads the file when a screen needs it. */
  async abandon(): Promise<void> {
    await this.writer.close().catch(() => {});
    await Promise.all([
      files.remove(this.path),
      setStatus(this.meta.url, DownloadStatus.FAILED),
    ]).catch(error => logWarn('[Migration] A file was left behind:', error));
  }

  private async write(): Promise<void> {
    this.writtenBytes = this.bytes;
    await this.writer.write(joined(this.unwritten.splice(0)));
  }
}

/** The cache may have completed a download of its own meanwhile. */
const setStatus = (url: string, status: DownloadStatus) =>
  execute(
    'UPDATE file_cache SET download_status = ? WHERE url = ? AND download_status <> ?',
    status,
    url,
    DownloadStatus.COMPLETED,
  );

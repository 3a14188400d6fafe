/** What a search can be narrowed to: its tabs, and the chips of each. */
import type { DocumentType } from '../storage/messages/searchedText';

export const CATEGORIES = [
  { key: 'all', label: '全部' },
  { key: 'contact', label: '联系人' },
  { key: 'group', label: '群聊' },
  { key: 'message', label: '聊天记录' },
  { key: 'file', label: '文件' },
  { key: 'date', label: '日期' },
  { key: 'media', label: '图片视频' },
  { key: 'link', label: '链接' },
] as const;

export type SearchCategory = (typeof CATEGORIES)[number]['key'];

/** These show what they have while nothing is typed. */
export const listsWithoutKeyword = (category: SearchCategory) =>
  category === 'date' || category === 'media' || category === 'link';

export const MESSAGE_TYPES = [
  { key: 'text', label: '文本' },
  { key: 'image', label: '图片' },
  { key: 'video', label: '视频' },
  { key: 'file', label: '文件' },
  { key: 'link', label: '链接' },
] as const;

export const DOCUMENT_TYPES = [
  { key: 'pdf', label: 'PDF' },
  { key: 'word', label: 'Word' },
  { key: 'excel', label: 'Excel' },
  { key: 'ppt', label: 'PPT' },
  { key: 'other', label: '其他' },
] as const;

type Sort = 'relevance' | 'name_asc' | 'size_desc' | 'time_desc' | 'time_asc';

const BY_NAME = [
  { key: 'relevance', label: '相关度' },
  { key: 'name_asc', label: '名字A-Z' },
] as const;
const BY_TIME = [
  { key: 'time_desc', label: '最新' },
  { key: 'time_asc', label: '最早' },
] as const;

/** The first holds until another is chosen. */
export const SORTS: Record<SearchCategory, readonly { key: Sort; label: string }[]> = {
  all: [],
  contact: BY_NAME,
  group: [...BY_NAME, { key: 'size_desc', label: '成员数' }],
  message: BY_TIME,
  file: [...BY_TIME, { key: 'size_desc', label: '文件大小' }],
  date: BY_TIME,
  media: BY_TIME,
  link: BY_TIME,
};

export interface SearchFilters {
  msgTypes?: readonly (typeof MESSAGE_TYPES)[number]['key'][];
  docTypes?: readonly DocumentType[];
  sort?: Sort;
}

/** One conversation: the other user's id, or the group's. */
export interface SearchScope {
  sessionId: string;
  sessionName: string;
  isGroup: boolean;
}

/** The views of one conversation's history. */
export const FILTER_TYPES = ['date', 'media', 'file', 'link'] as const;

export type FilterType = (typeof FILTER_TYPES)[number];

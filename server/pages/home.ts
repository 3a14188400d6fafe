/** The banners and entries on the app's workbench. */
import type { Api } from '../context';
import { success } from '../replies';
import type { PageName } from './titles';

interface Entry {
  /** A drawing in assets/. */
  picture: string;
  title?: string;
  /** A page of this service, or one of the app's own screens. */
  opens: { page: PageName } | { path: string };
}

const FEEDBACK: Entry = { picture: 'feedback', title: '意见反馈', opens: { page: 'feedback' } };

/**
 * By the number that the app gives each place: 0 is the personal workbench, 1 the company's, 4 奇遇,
 * 5 "我的", 6 the circle.
 */
const BANNERS = placed({
  0: [
    { picture: 'banner-guide', opens: { page: 'guide' } },
    { picture: 'banner-appearance', opens: { path: 'Settings' } },
  ],
  1: [
    { picture: 'banner-impostors', opens: { page: 'notice-impostors' } },
    { picture: 'banner-onboarding', opens: { page: 'onboarding' } },
  ],
  4: [{ picture: 'banner-impostors', opens: { page: 'notice-impostors' } }],
  5: [{ picture: 'banner-code', opens: { path: 'MyQrCode' } }],
  6: [{ picture: 'banner-guide', opens: { page: 'guide' } }],
});
const NAVIGATION = placed({
  0: [
    { picture: 'guide', title: '使用指南', opens: { page: 'guide' } },
    { picture: 'help', title: '帮助中心', opens: { path: 'HelpCenter' } },
    FEEDBACK,
  ],
  1: [
    { picture: 'notices', title: '公司公告', opens: { page: 'notices' } },
    { picture: 'onboarding', title: '入职指引', opens: { page: 'onboarding' } },
    FEEDBACK,
  ],
});

function placed(entries: Record<string, Entry[]>): ReadonlyMap<string, Entry[]> {
  return new Map(Object.entries(entries));
}

export function addHomeRoutes(api: Api): void {
  const answerWith = (path: string, entries: ReadonlyMap<string, Entry[]>) =>
    api.get(path, request => {
      const { origin } = new URL(request.req.url);
      return success(
        entries.get(request.req.query('scene') ?? '')?.map(({ picture, title, opens }) => ({
          id: picture,
          title,
          image: `${origin}/pages/pictures/${picture}.png`,
          url: 'page' in opens ? `${origin}/pages/${opens.page}` : JSON.stringify(opens),
        })) ?? [],
      );
    });
  answerWith('/home/getBanner', BANNERS);
  answerWith('/home/getNavigation', NAVIGATION);
}

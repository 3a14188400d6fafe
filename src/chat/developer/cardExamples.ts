/** Interactive cards: three whole ones, then one for each element and setting of the layout. */
import { body, columns, hr, linkButton, md, note, plain, tags, words } from './cardJson';
import { example, MsgType, sampleIcon, samplePage, samplePicture } from './example';

/**
 * Builds example chat messages whose content is a JSON 2.0 card. An element or layout goes from
 * the small helpers into `notice` or `cardExample`, and from there into `example`, which turns the
 * card object into a JSON string and makes the message id from the label. Both arrays are filled
 * while the module loads, so the server address must be configured before then, and a later change
 * of it does not reach the links already built. Labels must stay unique, as they serve both as
 * message ids and as the keys of the list on screen.
 */
const notice = (title: string, ...elements: object[]) => ({
  schema: '2.0',
  config: { summary: words(title) },
  header: { title: plain(title) },
  ...body(...elements),
});
/**
 * The label carries the `plain_text` tag here, while `linkButton` writes bare `{ content }`. The
 * address is the default guide page whatever the label says.
 */
const pageButton = (label: string) => ({ tag: 'button', text: plain(label), url: samplePage() });

/**
 * These come first in `allFeishuMessageExamples`, which spreads them. `notice` gives them a
 * `config.summary` equal to the title, which `cardExample` does not add by itself. The welcome
 * card is the one with an `extra`: it names a card id and version beside the full JSON, so the
 * content can still be read without looking the template up. Its picture has the tag `image` with
 * the address in `img_key`, whereas the later examples use `img` with `img_url`; the two forms are
 * not interchangeable in `picture`.
 */
export const feishuMessageExamples = [
  example({
    msgType: MsgType.CARD,
    label: '卡片·构建通知',
    description: '飞书卡片消息（CI/CD 构建完成通知）',
    content: notice(
      '构建完成',
      md('**分支：** main\n**提交：** 8f3c2a1\n**耗时：** 3 分 12 秒'),
      hr,
      plain('全部测试通过，可以发布。'),
      pageButton('查看构建'),
    ),
    contentDesc:
      'JSON 2.0 结构，schema 固定为 2.0；config.summary.content 为会话摘要；header 为卡片标题；body.elements 为组件数组（支持 plain_text、markdown、hr、button、image 等）',
  }),
  example({
    msgType: MsgType.CARD,
    label: '卡片·系统公告',
    description: '飞书卡片消息（系统维护通知）',
    content: notice(
      '系统维护通知',
      plain('维护时间：本周六 22:00 至 24:00'),
      hr,
      md('**影响范围**\n- 消息收发\n- 文件上传\n- 音视频通话'),
      plain('给您带来不便，敬请谅解。'),
      pageButton('查看公告'),
    ),
    contentDesc:
      'JSON 2.0 结构，可包含多种组件：plain_text（文本）、markdown（Markdown 富文本）、hr（分割线）、button（按钮，支持 HTTP/HTTPS 链接）',
  }),
  example({
    msgType: MsgType.CARD,
    label: '卡片·入群欢迎',
    description: '飞书卡片消息（新用户入群欢迎，支持图片组件）',
    content: notice(
      '欢迎加入',
      md('欢迎 **李娜** 加入产品讨论组！\n\n这里讨论需求、设计和排期。'),
      hr,
      plain('先从入职指引开始吧。'),
      { tag: 'image', img_key: samplePicture('onboarding'), alt: plain('入职指引') },
      pageButton('开始了解'),
    ),
    extra: { cardId: 'card_7Kq2mX9aB4tR', cardVersion: 1 },
    contentDesc:
      'JSON 2.0 结构，支持 image 组件（img_key 为图片地址，alt 为替代文本）；机器人可发送完整 JSON 或引用 cardId',
    extDesc:
      '引用模板发送时记录 cardId 和 cardVersion；消息仍保存完整 JSON 快照，模板删除不影响历史消息',
  }),
];

/**
 * Wraps the fields of one card with the schema and uses `description` twice: as the item's own
 * description and after a fixed prefix in `contentDesc`. `fields` is spread after `schema`, so a
 * `schema` key in it would replace '2.0'. For the note example the content becomes
 * `{"schema":"2.0","body":{"elements":[{"tag":"note","content":"…"}]}}`, with no header or config
 * unless the caller passes them.
 */
const cardExample = (label: string, description: string, fields: object) =>
  example({
    msgType: MsgType.CARD,
    label,
    description,
    content: { schema: '2.0', ...fields },
    contentDesc: `飞书卡片 JSON 2.0：${description}`,
  });

/**
 * Returns the whole `header` key for spreading into a card. A card that also needs a subtitle,
 * icon or tags writes its header out instead, since a second `header` would replace this one, not
 * merge with it.
 */
const titled = (title: string) => ({ header: { title: words(title) } });
/**
 * Leaves out the tag, so that the caller can add it along with extras such as a caption in
 * `title`. `name` is only the middle of the file name: 'guide' leads to
 * `/pages/pictures/banner-guide.png`.
 */
const picture = (name: string, alt: string) => ({ img_url: samplePicture(name), alt: words(alt) });
/**
 * A button without `url`: it carries a value in place of an address. `action` is both the element
 * id and the value, so 'approve' gives `element_id: 'approve'` and `value: { action: 'approve' }`.
 * Two buttons in one card need different actions, or their ids clash.
 */
const callback = (action: string, label: string) => ({
  tag: 'button',
  element_id: action,
  text: words(label),
  value: { action },
});
/**
 * The key is the text that is shown and the value is what stands behind it, so `{ 高: 'high' }`
 * gives `[{ text: { content: '高' }, value: 'high' }]`. Options keep the order in which they are
 * written, except that keys such as '10' would move to the front, as JavaScript sorts integer keys
 * first. Two options with the same text cannot be held: the later value would win.
 */
const options = (values: Record<string, string>) =>
  Object.entries(values).map(([text, value]) => ({ text: words(text), value }));
/**
 * Shared by the chart examples, so that the bare array, `values` and `series` forms carry the same
 * data and can be compared. The two values add up to 100.
 */
const PROGRESS = [
  { name: '已完成', value: 80 },
  { name: '进行中', value: 20 },
];

/**
 * Fields that belong to the card as a whole, such as `header`, `config` and `card_link`, are
 * spread beside `body(...)`; an example of a mere element passes `body(...)` alone. The header
 * example calls `body()` with nothing, which still yields an empty `elements` array. Where a
 * helper's button needs more, it is spread first and extended: the delete button gains `confirm`,
 * and the cancel link gains an `element_id`, which `linkButton` does not set. In the list of
 * several articles only the first has a summary and a banner; the others use icons.
 */
export const allFeishuMessageExamples = [
  ...feishuMessageExamples,
  cardExample('卡片·普通文本', 'plain_text 展示通知正文', body(plain('今晚 22:00 发布新版本。'))),
  cardExample('卡片·Markdown', 'markdown 展示富文本', body(md('**状态：** 已发布'))),
  cardExample(
    '卡片·图片',
    'img 展示图片和替代文本',
    body({ tag: 'img', ...picture('guide', '使用指南') }),
  ),
  cardExample('卡片·分割线', 'hr 分隔内容区域', body(plain('上半部分'), hr, plain('下半部分'))),
  cardExample('卡片·链接按钮', 'button 打开安全链接', body(linkButton('查看详情', samplePage()))),
  cardExample(
    '卡片·动作按钮组',
    'action 横向排列多个回调按钮',
    body({ tag: 'action', actions: [callback('approve', '同意'), callback('reject', '拒绝')] }),
  ),
  cardExample(
    '卡片·多列布局',
    'column_set 横向组织多个 column',
    body(columns('今日订单\n128', '销售额\n¥36,420')),
  ),
  cardExample(
    '卡片·单列容器',
    'column 纵向组织静态组件',
    body({ tag: 'column', elements: [plain('发布检查'), md('**全部通过**')] }),
  ),
  cardExample('卡片·卡片链接', 'card_link 提供卡片级跳转', {
    card_link: { url: samplePage() },
    ...body(plain('点击下方链接查看完整内容。')),
  }),
  cardExample(
    '卡片·组合图片',
    'img_combination 横向展示多图',
    body({
      tag: 'img_combination',
      img_list: [
        { img_url: sampleIcon(), alt: words('使用指南') },
        { img_url: sampleIcon('onboarding'), alt: words('入职指引') },
      ],
    }),
  ),
  cardExample(
    '卡片·文本标签',
    'text_tag 标记通知级别',
    body({ tag: 'text_tag', text: words('重要') }, plain('请在今天下班前确认。')),
  ),
  cardExample(
    '卡片·人员',
    'person 展示名称和头像',
    body({
      tag: 'person',
      user_id: '10001',
      name: words('张伟'),
      avatar_url: sampleIcon('help'),
    }),
  ),
  cardExample(
    '卡片·人员列表',
    'person_list 展示多个协作者',
    body({
      tag: 'person_list',
      persons: [
        { user_id: '10002', name: words('李娜') },
        { user_id: '10003', name: words('王芳') },
      ],
    }),
  ),
  cardExample(
    '卡片·表格',
    'table 展示检查项和结果',
    body({
      tag: 'table',
      rows: [
        ['检查项', '结果'],
        ['单元测试', '通过'],
      ],
    }),
  ),
  cardExample(
    '卡片·图表',
    'chart 静态展示数据条',
    body({ tag: 'chart', title: words('任务进度'), data: PROGRESS }),
  ),
  cardExample(
    '卡片·表单容器',
    'form 静态展示表单内容',
    body({ tag: 'form', elements: [plain('申请事由：参加行业会议')] }),
  ),
  cardExample(
    '卡片·交互容器',
    'interactive_container 静态展示组合内容',
    body({ tag: 'interactive_container', elements: [note('容器内可以组合多个组件。')] }),
  ),
  cardExample(
    '卡片·折叠面板',
    'collapsible_panel 展示次要信息',
    body({
      tag: 'collapsible_panel',
      title: words('更多信息'),
      elements: [plain('本次发布不影响历史数据。')],
    }),
  ),
  cardExample(
    '卡片·循环容器',
    'recycling_container 静态展示循环项',
    body({ tag: 'recycling_container', elements: [plain('第一项：检查配置')] }),
  ),
  cardExample('卡片·图标', 'icon 展示标准图标 token', body({ tag: 'icon', name: 'info' })),
  cardExample('卡片·备注', 'note 展示补充说明', body(note('此消息由系统自动发送。'))),
  cardExample('卡片·Header', 'Header 支持多语言、图标和标签', {
    config: { locales: ['zh_cn'] },
    header: {
      title: { i18n: { zh_cn: '发布通知' } },
      icon: { img_url: sampleIcon('notices') },
      text_tag_list: tags('正式环境'),
    },
    ...body(),
  }),
  cardExample('卡片·全局配置', 'config 支持宽度、语言和样式', {
    config: { width_mode: 'fill', locales: ['zh_cn'], style: { text_size: {} } },
    ...body(plain('这张卡片填满可用宽度。')),
  }),
  cardExample('卡片·表单控件', 'input / textarea / checkbox / radio 渲染为可操作控件', {
    ...titled('意见收集'),
    ...body(
      { tag: 'input', name: 'subject', placeholder: words('请输入主题') },
      { tag: 'textarea', name: 'detail', placeholder: words('请输入详细说明') },
      { tag: 'checkbox', name: 'notify', label: words('处理后通知我') },
      { tag: 'radio', name: 'anonymous', label: words('匿名提交') },
    ),
  }),
  cardExample(
    '卡片·下拉组件',
    'select_static / select_person / select_time / date_picker / picker_datetime / overflow',
    {
      ...titled('安排任务'),
      ...body(
        {
          tag: 'select_static',
          name: 'priority',
          placeholder: words('选择优先级'),
          options: options({ 高: 'high', 中: 'normal', 低: 'low' }),
        },
        {
          tag: 'select_person',
          name: 'owner',
          placeholder: words('选择负责人'),
          options: options({ 李娜: '10002', 王芳: '10003' }),
        },
        {
          tag: 'select_time',
          name: 'time',
          placeholder: words('选择时间'),
          options: options({ 上午十点: '10:00', 下午三点: '15:00' }),
        },
        {
          tag: 'date_picker',
          name: 'date',
          placeholder: words('选择日期'),
          options: options({ 三月五日: '2026-03-05' }),
        },
        { tag: 'picker_datetime', name: 'deadline', placeholder: words('选择截止时间') },
        {
          tag: 'overflow',
          name: 'more',
          label: words('更多操作'),
          options: options({ 转交: 'transfer', 归档: 'archive' }),
        },
      ),
    },
  ),
  cardExample('卡片·多选下拉', 'multi_select_* 使用多选下拉，可同时勾选多项', {
    ...titled('发布范围'),
    ...body(
      {
        tag: 'multi_select_static',
        name: 'platforms',
        placeholder: words('选择平台'),
        options: options({ 手机: 'phone', 电脑: 'desktop', 网页: 'web' }),
      },
      {
        tag: 'multi_select_person',
        name: 'reviewers',
        placeholder: words('选择评审人'),
        options: options({ 李娜: '10002', 王芳: '10003' }),
      },
    ),
  }),
  cardExample('卡片·按钮二次确认', 'button.confirm 点击后先确认再执行回调', {
    ...titled('删除确认'),
    ...body(plain('这份草稿已经 30 天没有更新。'), {
      tag: 'action',
      actions: [
        {
          ...callback('delete', '删除'),
          confirm: { title: words('确认删除？'), text: words('删除后无法恢复。') },
        },
        { ...linkButton('取消', samplePage()), element_id: 'cancel' },
      ],
    }),
  }),
  cardExample('卡片·单条图文', 'news 单条渲染为大封面图文，点击打开链接', {
    config: { summary: words('今日推荐') },
    ...titled('今日推荐'),
    ...body({
      tag: 'news',
      elements: [
        {
          tag: 'news_item',
          title: '三分钟了解澄语',
          summary: '从发消息到开会，一篇读完。',
          img_url: samplePicture('guide'),
          url: samplePage(),
        },
      ],
    }),
  }),
  cardExample('卡片·多条图文', 'news 多条渲染为头条大图 + 次条缩略图列表', {
    config: { summary: words('本周精选') },
    ...titled('本周精选'),
    ...body({
      tag: 'news',
      elements: [
        {
          tag: 'news_item',
          title: '三分钟了解澄语',
          summary: '从发消息到开会，一篇读完。',
          img_url: samplePicture('guide'),
          url: samplePage(),
        },
        {
          tag: 'news_item',
          title: '新同事入职指引',
          img_url: sampleIcon('onboarding'),
          url: samplePage(),
        },
        {
          tag: 'news_item',
          title: '谨防冒充同事的消息',
          img_url: sampleIcon('notices'),
          url: samplePage(),
        },
      ],
    }),
  }),
  cardExample(
    '卡片·表格列定义',
    'table.columns 定义列头，行数据支持对象写法',
    body({
      tag: 'table',
      columns: [
        { name: 'item', display_name: words('检查项') },
        { name: 'result', display_name: words('结果') },
      ],
      rows: [
        { item: '单元测试', result: '通过' },
        { item: '安全扫描', result: '通过' },
      ],
    }),
  ),
  cardExample(
    '卡片·图表数据格式',
    'chart.data 兼容数组 / values / series 三种写法',
    body(
      { tag: 'chart', data: { values: PROGRESS } },
      { tag: 'chart', data: { series: [{ data: PROGRESS }] } },
    ),
  ),
  cardExample('卡片·标签别名与图注', 'text / lark_md / divider 是别名标签，img.title 显示为图注', {
    header: { title: words('别名标签'), subtitle: words('与标准标签效果相同') },
    ...body(
      { tag: 'text', content: '这是一段普通文本。' },
      { tag: 'img', ...picture('appearance', '外观设置'), title: words('深色模式') },
      { tag: 'divider' },
      { tag: 'lark_md', content: '这是一段**富文本**。' },
    ),
  }),
  cardExample('卡片·Header 副标题', 'header.subtitle 补充说明，可与标题标签同用', {
    header: {
      title: words('周报提醒'),
      subtitle: words('产品研发部'),
      text_tag_list: tags('每周'),
    },
    ...body(plain('请在周五 18:00 前提交周报。'), md('**已提交：** 6 / 9')),
  }),
  cardExample('卡片·居中通知', '通过 JSON 配置让消息助手卡片居中显示', {
    config: { horizontal_align: 'center' },
    ...titled('登录提醒'),
    ...body(plain('你的账号刚刚在电脑上登录。')),
  }),
];

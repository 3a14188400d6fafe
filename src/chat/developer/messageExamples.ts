/** One example of each kind of message but the interactive cards. */
import { emojiMarker } from '../../core/messages/content';
import { customCardExamples } from './customCardExamples';
import { example, MsgType, onServer, sampleIcon, samplePage, samplePicture } from './example';

/**
 * Builds the messages for the general example screen and ends with the custom cards. `example`
 * picks the kind from `msgType` and fills in the sender, time and status. Contents given as
 * objects, namely the video, the file and the merged forward, are stored as JSON strings; the
 * others stay the text or address that they are. Links and media addresses are built from the
 * configured server while the module loads, so the configuration must be ready by then. ADDRESS is
 * shared because the location message carries the same text in `content` and in `extra.address`.
 */
const ADDRESS = '上海市黄浦区人民大道 200 号';

/**
 * Text, emoji and persona messages all end up as kind 'text', since `getMessageType` has no entry
 * for the latter two either and falls back to it. The video and the file state their name and size
 * twice, as `name` and `size` in the content and as `fileName` and `fileSize` in `extra`; keep
 * both in step. The Markdown blocks are joined by an empty line, so that the heading, list and
 * quote stay separate, while list items are parted by a single break. The merged forward has five
 * messages, one more than the four its note says are shown.
 */
export const messageExamples = [
  example({
    msgType: MsgType.ACTION,
    label: '命令',
    description: '系统动作提示，展示为居中分隔条',
    content: '张伟邀请你和李娜加入了群聊“产品讨论组”',
    contentDesc: '纯文本动作描述，由服务端下发，客户端居中展示为独立分隔条，无气泡',
  }),
  example({
    msgType: MsgType.TEXT,
    label: '文本',
    description: '普通文本，支持 URL 链接、@提及、Emoji 表情',
    content: `大家好！\n@李娜 使用指南在这里 ${samplePage()} ${emojiMarker('1f600')}\n有问题随时找我。`,
    extra: { mentions: [{ userId: '10002', nickname: '李娜' }] },
    contentDesc:
      '纯文本，可含换行、URL（自动识别为链接）、emoji marker；extra.mentions 声明 @提及的成员',
    extDesc: 'mentions：@{ userId, nickname } 数组，用于 @ 提及高亮',
  }),
  example({
    msgType: MsgType.EMOJI,
    label: '表情',
    description: 'Emoji 表情消息',
    content: emojiMarker('1f60d'),
    contentDesc: '使用 \u200b[EMOJI:码点]\u200b 标记包裹，码点为表情 Unicode，渲染为表情图片',
  }),
  example({
    msgType: MsgType.ROLE_PERSONA,
    label: '虚拟人格对话',
    description: '虚拟人格会话消息',
    content: '你好，我是你的写作助手小澄，今天想写点什么？',
    contentDesc: '纯文本，格式与文本消息一致，用于虚拟人格会话',
  }),
  example({
    msgType: MsgType.MARKDOWN,
    label: 'Markdown',
    description: 'Markdown 富文本消息，渲染为格式化内容',
    content: [
      '# 2.4 版发布说明',
      '本次更新带来以下改进：',
      '- 消息支持引用\n- 群聊可以设置管理员\n- 搜索更快\n- 修复若干问题',
      '> 建议所有同事本周内升级。',
      `详见[使用指南](${samplePage()})。`,
    ].join('\n\n'),
    contentDesc: 'Markdown 源文本，渲染层解析并展示标题、列表、引用、链接等',
  }),
  example({
    msgType: MsgType.PICTURE,
    label: '图片',
    description: '图片消息，支持缩略图与宽高',
    content: samplePicture(),
    extra: { width: 480, height: 320 },
    contentDesc: 'content 为图片地址；示例使用内联 SVG 占位图保证离线可显示',
    extDesc: '可选，width/height 用于按比例缩放展示',
  }),
  example({
    msgType: MsgType.STICKER,
    label: '贴图',
    description: '贴图消息，大尺寸表情图',
    content: sampleIcon('feedback'),
    contentDesc: '贴图图片地址，直接渲染为大图，不带缩放',
  }),
  example({
    msgType: MsgType.AUDIT,
    label: '语音',
    description: '语音消息（协议名 AUDIT，实为语音），支持语音转文字',
    content: onServer('/samples/voice.webm'),
    extra: { duration: 12, sttText: '下午三点在三楼会议室开会。' },
    contentDesc: '语音文件地址',
    extDesc: 'duration：语音时长（秒）；sttText：语音转文字结果（有值时气泡下方展示）',
  }),
  example({
    msgType: MsgType.VIDEO,
    label: '视频',
    description: '视频消息，展示封面缩略图与时长',
    content: {
      url: onServer('/samples/demo.mp4'),
      name: '产品演示.mp4',
      size: 15360000,
      mimeType: 'video/mp4',
      duration: 42,
      thumbnailUrl: samplePicture('onboarding'),
    },
    extra: { fileName: '产品演示.mp4', fileSize: 15360000, mimeType: 'video/mp4', duration: 42 },
    contentDesc: 'JSON 字符串，含 url/name/size/mimeType/duration；thumbnailUrl 为封面图',
    extDesc: '冗余的视频元信息',
  }),
  example({
    msgType: MsgType.FILE,
    label: '文件',
    description: '文件消息，展示文件名、大小与格式图标',
    content: { url: onServer('/samples/report.pdf'), name: '季度报告.pdf', size: 2365184 },
    extra: { fileName: '季度报告.pdf', fileSize: 2365184, mimeType: 'application/pdf' },
    contentDesc: 'JSON 字符串，含 url/name/size',
    extDesc: '冗余的文件元信息',
  }),
  example({
    msgType: MsgType.MERGE_FORWARD,
    label: '合并转发',
    description: '合并转发多条聊天记录',
    content: {
      title: '产品讨论组的聊天记录',
      messages: [
        { senderName: '张伟', content: '新版本什么时候提测？' },
        { senderName: '刘洋', content: '周四下午。' },
        { senderName: '王芳', content: '[图片]' },
        { senderName: '李娜', content: '收到，我先准备用例。' },
        { senderName: '张伟', content: '好，辛苦大家。' },
      ],
    },
    contentDesc: 'JSON 字符串，title 为标题，messages 为被转发的消息数组（最多展示前 4 条）',
  }),
  example({
    msgType: MsgType.LOCATION,
    label: '位置',
    description: '位置消息，展示静态地图与地址',
    content: ADDRESS,
    extra: { latitude: 31.2304, longitude: 121.4737, address: ADDRESS },
    contentDesc: '正文即地址文案，供会话预览与降级展示',
    extDesc: 'latitude / longitude 用于地图静态图，address 为地址文案',
  }),
  ...customCardExamples,
];

/** The notices of a shop's robot. */
import { body, columns, hr, linkButton, md, note, plain, tags, words } from './cardJson';
import { example, MsgType, samplePage, samplePicture } from './example';

/**
 * Describes a shop's notice as plain data and turns it into a card message. `card` puts the title
 * and marks into the header and the elements into the body, then passes the object to `example`,
 * which stores it as JSON. The elements come from the shared card helpers and from `button` and
 * `chart` below, and appear in the card in the order of the array.
 */
interface Notice {
  label: string;
  description: string;
  title: string;
  /**
   * Each one becomes a tag beside the title; an empty array gives an empty `text_tag_list`.
   */
  marks: string[];
  elements: object[];
}

/**
 * The marks ['新订单', '已支付'] become `[{ text: { content: '新订单' } }, { text: { content: '已支付' } }]`.
 * `contentDesc` is the same for each notice, and its 12 is plain text that does not follow
 * `MsgType.CARD`.
 */
const card = ({ label, description, title, marks, elements }: Notice) =>
  example({
    msgType: MsgType.CARD,
    label,
    description,
    content: {
      schema: '2.0',
      header: { title: plain(title), text_tag_list: tags(...marks) },
      ...body(...elements),
    },
    contentDesc: '商城机器人使用 CARD = 12 发送结构化业务通知',
  });

const button = (label: string) => linkButton(label, samplePage());
/**
 * Here `title` is a bare string and the points use `label`, while the charts in the card examples
 * use `{ content }` and `name`. `{ 已发货: 64, 待发货: 36 }` gives two points in that order.
 */
const chart = (title: string, values: Record<string, number>) => ({
  tag: 'chart',
  title,
  data: Object.entries(values).map(([label, value]) => ({ label, value })),
});

/**
 * The figures agree with each other, so change them together. In the daily report the channels add
 * up to the totals above them: 70 + 39 + 19 = 128 orders and ¥20,030 + ¥10,930 + ¥5,460 = ¥36,420,
 * with shares of 55, 30 and 15 percent. In the reconciliation, ¥36,420 − ¥36,326 leaves the ¥94
 * shown.
 */
export const allMallMessageExamples = [
  card({
    label: '订单·支付成功',
    description: '订单支付后通知店长和仓库',
    title: '✅ 支付成功',
    marks: ['新订单', '已支付'],
    elements: [
      md('**订单 202603020018** 已支付'),
      md('客户：陈女士\n商品：保温杯 × 2\n实付：¥187.80'),
      hr,
      md('静安门店，在线支付\n请在 24 小时内发货。'),
      button('查看订单'),
    ],
  }),
  card({
    label: '订单·待发货',
    description: '待发货积压超过阈值提醒仓库',
    title: '📦 待发货积压',
    marks: ['仓库', '待处理'],
    elements: [
      columns('待发货\n86', '即将超时\n12', '已超时\n3'),
      hr,
      md('今日发货进度 **64%**'),
      chart('发货进度', { 已发货: 64, 待发货: 36 }),
      button('去发货'),
    ],
  }),
  card({
    label: '物流·运输异常',
    description: '物流停滞、派送异常通知客服',
    title: '🚚 运输异常',
    marks: ['物流停滞'],
    elements: [
      {
        tag: 'img',
        img_url: samplePicture('impostors'),
        alt: words('异常提示'),
        title: words('包裹停滞'),
      },
      md('订单：202602270342\n承运：同城快运 KY88123456\n已停滞 **52 小时**'),
      hr,
      columns('当前位置\n杭州转运中心', '预计延误\n2 天'),
      button('联系承运商'),
    ],
  }),
  card({
    label: '售后·退款申请',
    description: '售后新申请及超时处理提醒',
    title: '↩️ 退款申请',
    marks: ['售后', '待审核'],
    elements: [
      md('**售后单 AS260302007** 仅退款'),
      md('订单：202603010126\n金额：¥93.90\n时间：03-02 10:24'),
      hr,
      md('原因：拍错规格\n留言：想换成大号'),
      button('处理退款'),
    ],
  }),
  card({
    label: '库存·低库存',
    description: 'SKU 触及安全库存线提醒供应链',
    title: '⚠️ 库存不足',
    marks: ['供应链', '需补货'],
    elements: [
      columns('可售\n18', '安全库存\n50', '在途\n0'),
      md('商品：保温杯\nSKU：CUP-500-WHITE'),
      hr,
      md('预计 **3 天**后售罄'),
      button('创建补货单'),
    ],
  }),
  card({
    label: '统计·经营日报',
    description: '每日汇总订单、销售和异常数据',
    title: '📊 经营日报',
    marks: ['日报', '2026-03-02'],
    elements: [
      columns('订单\n128', '销售额\n¥36,420', '异常\n4'),
      hr,
      {
        tag: 'table',
        rows: [
          ['渠道', '订单', '销售额'],
          ['小程序', '70', '¥20,030'],
          ['门店', '39', '¥10,930'],
          ['网页', '19', '¥5,460'],
        ],
      },
      chart('渠道占比', { 小程序: 55, 门店: 30, 网页: 15 }),
      button('查看报表'),
    ],
  }),
  card({
    label: '资金·提现审核',
    description: '用户或代理商提现待审核',
    title: '💰 提现待审核',
    marks: ['资金', '待审核'],
    elements: [
      md('代理商 **华东商贸** 申请提现'),
      md('单号：WD260302003\n金额：¥8,000.00\n余额：¥12,560.00'),
      hr,
      md('申请时间：03-02 14:05\n请在今日内审核。'),
      button('去审核'),
    ],
  }),
  card({
    label: '资金·分账失败',
    description: '支付分账或佣金发放失败告警',
    title: '🚨 分账失败',
    marks: ['资金', '告警'],
    elements: [
      {
        tag: 'table',
        rows: [
          ['订单', '接收方', '金额', '原因', '重试'],
          ['0018', '华东', '¥18', '冻结', '2'],
          ['0021', '华南', '¥42', '超时', '3'],
          ['0035', '西南', '¥9', '限额', '1'],
        ],
      },
      hr,
      button('重新分账'),
    ],
  }),
  card({
    label: '异常·支付对账',
    description: '平台与支付渠道金额不一致',
    title: '🔍 对账不一致',
    marks: ['对账', '异常'],
    elements: [
      columns('平台\n¥36,420', '渠道\n¥36,326', '差额\n¥94'),
      hr,
      note('差额可能来自跨日退款。'),
      md('账单日期：2026-03-01\n请财务核对明细。'),
      button('查看对账单'),
    ],
  }),
];

/** Words of scams, and words that are not sent at all. Spaces and marks inside a word don't hide it. */

const FRAUD_FEATURE_WORDS = [
  '银行卡 信用卡 储蓄卡 存折 短信验证码 验证码 支付密码 收款码 付款码 二维码 转账 汇款 支付宝',
  '微信支付 微信收款 支付宝收款 云闪付 钱包 网银 发卡号 发验证码 扫码转账 帮忙收款',
  '刷单 兼职 刷信誉 刷好评 点赞赚钱 打字员 手工活 日结 高薪 包吃住 轻松赚钱',
  '投资理财 稳赚不赔 内幕消息 跟着导师 带单 杀猪盘 杀鱼盘',
  '安全账户 资金解冻 涉嫌洗钱 公检法要求转账',
  '身份证 身份证号码 身份证正反面 手持身份证 户口本 学生证 护照 驾照',
  'BTC USDT ETH 虚拟币 数字货币 挖矿 矿机 交易所 冷钱包 跑分 洗钱 代收代付',
  '加微信 加QQ 加V TG Telegram 飞机 纸飞机 蝙蝠 私聊我 私信我 换平台聊',
];

const HARD_BLOCK_WORDS = ['色情 裸聊 毒品 枪支 炸药'];

export const matchAntiFraud = matcherOf(FRAUD_FEATURE_WORDS);

/** A text with such a word is not sent. */
export const matchHardBlock = matcherOf(HARD_BLOCK_WORDS);

const IGNORED = /[\s，。！？、；：“”‘’（）《》【】…—·「」『』`\-=~!@#$%^&*()_+[\]{}\\|;:'",./<>?]/g;

export const normalizeLoose = (text: string) => text.replace(IGNORED, '');

function matcherOf(lines: readonly string[]): (text: string) => boolean {
  const words = new RegExp(lines.join(' ').replaceAll(' ', '|'), 'i');
  return text => words.test(normalizeLoose(text));
}

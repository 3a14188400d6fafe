/** The filled Ant Design icons in use, each one path on a grid of 1024 units. */
import appstore from '@ant-design/icons-svg/lib/asn/AppstoreFilled';
import bank from '@ant-design/icons-svg/lib/asn/BankFilled';
import calendar from '@ant-design/icons-svg/lib/asn/CalendarFilled';
import checkSquare from '@ant-design/icons-svg/lib/asn/CheckSquareFilled';
import clockCircle from '@ant-design/icons-svg/lib/asn/ClockCircleFilled';
import cloud from '@ant-design/icons-svg/lib/asn/CloudFilled';
import contacts from '@ant-design/icons-svg/lib/asn/ContactsFilled';
import fund from '@ant-design/icons-svg/lib/asn/FundFilled';
import idcard from '@ant-design/icons-svg/lib/asn/IdcardFilled';
import robot from '@ant-design/icons-svg/lib/asn/RobotFilled';
import safetyCertificate from '@ant-design/icons-svg/lib/asn/SafetyCertificateFilled';
import shop from '@ant-design/icons-svg/lib/asn/ShopFilled';
import star from '@ant-design/icons-svg/lib/asn/StarFilled';
import type { IconDefinition } from '@ant-design/icons-svg/lib/types';

export const ANTD_ICON_PATHS = {
  appstore: pathOf(appstore),
  bank: pathOf(bank),
  calendar: pathOf(calendar),
  'check-square': pathOf(checkSquare),
  'clock-circle': pathOf(clockCircle),
  cloud: pathOf(cloud),
  contacts: pathOf(contacts),
  fund: pathOf(fund),
  idcard: pathOf(idcard),
  robot: pathOf(robot),
  'safety-certificate': pathOf(safetyCertificate),
  shop: pathOf(shop),
  star: pathOf(star),
};

/** Only two-coloured icons are functions. */
function pathOf({ icon }: IconDefinition): string | undefined {
  return typeof icon === 'function' ? undefined : icon.children?.[0]?.attrs.d;
}

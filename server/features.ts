/** What the service does beyond accounts and messages: one folder and one line for each feature. */

import { speech } from './ai';
import { assistant } from './assistant';
import { attendance } from './attendance';
import { calls } from './calls';
import { cards } from './cards';
import { circle } from './circle';
import { cloud } from './cloud';
import { company } from './company';
import type { Context } from './context';
import { customerService } from './customerService';
import { enterprise } from './enterprise';
import { favorites } from './favorites';
import type { Feature } from './feature';
import { friends } from './friends';
import { groups } from './groups';
import { linkPreview } from './linkPreview';
import { maps } from './maps';
import { objects } from './objects';
import { clientLog } from './operator/clientLog';
import { webConfig } from './operator/webConfig';
import { pages } from './pages';
import { personas } from './personas';
import { preview } from './preview';
import { reminders } from './reminders';
import { schedules } from './schedules';
import { tasks } from './tasks';

/** They are seeded in this order. */
export const createFeatures = (context: Context): Feature[] => [
  clientLog(context),
  pages(context),
  objects(context),
  friends(context),
  ...company(context),
  enterprise(context),
  groups(context),
  cloud(context),
  reminders(context),
  tasks(context),
  schedules(context),
  favorites(context),
  attendance(context),
  calls(context),
  customerService(context),
  speech(context),
  personas(context),
  assistant(context),
  maps(),
  preview(context),
  webConfig(context),
  cards(context),
  linkPreview(context),
  circle(context),
];

import type { Feature } from "../feature";
import { auth } from "./auth";
import { beings } from "./beings";
import { bridge } from "./bridge";
import { chats } from "./chats";
import { clientSettings } from "./clientSettings";
import { designer } from "./designer";
import { friends } from "./friends";
import { growth } from "./growth";
import { hippocampus } from "./hippocampus";
import { images } from "./images";
import { imports } from "./imports";
import { keepsakes } from "./keepsakes";
import { legacy } from "./legacy";
import { legacyFill } from "./legacyFill";
import { mailbox } from "./mailbox";
import { modelChoice } from "./models";
import { notifications } from "./notifications";
import { phone } from "./phone";
import { plaza } from "./plaza";
import { profile } from "./profile";
import { reports } from "./reports";
import { roleplay } from "./roleplay";
import { skills } from "./skills";
import { skins } from "./skins";
import { social } from "./social";
import { speech } from "./speech";
import { stickers } from "./stickers";
import { survey } from "./survey";
import { sync } from "./sync";
import { updates } from "./updates";
import { wallet } from "./wallet";

export const features: Feature[] = [
  auth,
  profile,
  legacy,
  legacyFill,
  beings,
  bridge,
  hippocampus,
  imports,
  modelChoice,
  skills,
  images,
  chats,
  sync,
  growth,
  keepsakes,
  mailbox,
  social,
  friends,
  plaza,
  survey,
  clientSettings,
  notifications,
  reports,
  roleplay,
  speech,
  skins,
  designer,
  phone,
  stickers,
  updates,
  wallet,
];

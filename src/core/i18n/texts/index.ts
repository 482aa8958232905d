import account from "./account";
import accountDeletion from "./accountDeletion";
import appUpdate from "./appUpdate";
import auth from "./auth";
import avatar from "./avatar";
import background from "./background";
import being from "./being";
import beingSkills from "./beingSkills";
import benefits from "./benefits";
import bubbleAppearance from "./bubbleAppearance";
import chat from "./chat";
import common from "./common";
import compatibility from "./compatibility";
import errors from "./errors";
import growth from "./growth";
import hippocampus from "./hippocampus";
import importing from "./import";
import inbox from "./inbox";
import language from "./language";
import memory from "./memory";
import message from "./message";
import model from "./model";
import onboarding from "./onboarding";
import phone from "./phone";
import previewSamples from "./previewSamples";
import productSurvey from "./productSurvey";
import questionnaire from "./questionnaire";
import roleplay from "./roleplay";
import settings from "./settings";
import skill from "./skill";
import skinStudio from "./skinStudio";
import social from "./social";
import timeZone from "./timeZone";
import uiStudio from "./uiStudio";
import userAvatar from "./userAvatar";
import versionAssets from "./versionAssets";
import wallet from "./wallet";

/** Pairs of Chinese and English side by side, or groups of such pairs. */
export type TextGroup = { readonly [key: string]: readonly string[] | TextGroup };

export const texts: TextGroup = {
  account,
  accountDeletion,
  appUpdate,
  auth,
  avatar,
  background,
  being,
  beingSkills,
  benefits,
  bubbleAppearance,
  chat,
  common,
  compatibility,
  errors,
  growth,
  hippocampus,
  import: importing,
  inbox,
  language,
  memory,
  message,
  model,
  onboarding,
  phone,
  previewSamples,
  productSurvey,
  questionnaire,
  roleplay,
  settings,
  skinStudio,
  skill,
  social,
  timeZone,
  uiStudio,
  userAvatar,
  versionAssets,
  wallet,
};

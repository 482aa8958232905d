import type { Translate } from "@/core/i18n";
import type { SocialActor } from "@/core/rpc/gen/companion/v1/social_pb";

/** How a person is called everywhere in the app. */
export const socialName = (actor: Partial<Pick<SocialActor, "name" | "deleted">> | undefined, t: Translate): string =>
  actor?.deleted ? t("social.deletedUser") : actor?.name || t("social.user");

import { t } from "@/core/i18n";
import { getConnectionMetadata, getNativeVersionInfo } from "@/core/settings/clientIdentity";
import { formatHere } from "@/core/shared/zonedDates";

/** What support asks for: text keys and the values beside them. */
export function buildDetails(): [label: string, value: string][] {
  const unknown = t("settings.aboutUnknown");
  const { displayVersion, buildVersion } = getNativeVersionInfo(unknown);
  const { otaVersion, commitId, commitTime, isOta, updateId, otaPublishedAt } = getConnectionMetadata();
  return [
    ["settings.aboutAppVersion", displayVersion],
    ["settings.aboutBuildNumber", buildVersion],
    ["settings.aboutOtaVersion", otaVersion === "0" ? unknown : `#${otaVersion}`],
    ["settings.aboutCommitId", commitId || unknown],
    ["settings.aboutCommitTime", momentText(commitTime) ?? unknown],
    ["settings.aboutUsingOta", t(isOta ? "settings.aboutUsingOtaYes" : "settings.aboutUsingOtaNo")],
    ["settings.aboutUpdateId", updateId || unknown],
    ["settings.aboutOtaPublishedAt", isOta ? (momentText(otaPublishedAt) ?? unknown) : t("settings.aboutEmbeddedOta")],
  ];
}

function momentText(iso: string): string | undefined {
  const moment = Date.parse(iso);
  if (Number.isNaN(moment)) return undefined;
  return formatHere(moment, {
    year: "numeric",
    month: "2-digit",
    day: "2-digit",
    hour: "2-digit",
    minute: "2-digit",
    second: "2-digit",
    timeZoneName: "short",
  });
}

import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { installSessionLogs } from "@/core/logs/sessionLogs";
import { KEY_HEADER, type CompanionClient } from "@/core/rpc/client";
import { MailboxItemFilter, type MailboxItem } from "@/core/rpc/gen/companion/v1/companion_pb";
import { createOnce } from "@/core/rpc/once";
import { getConnectionMetadata } from "@/core/settings/clientIdentity";
import { createRequestIds } from "@/core/shared/requestIds";
import { letterDraftKey } from "@/data/drafts/draftKeys";
import { dropDraftParts, keepDraftParts, readDraftParts } from "@/data/drafts/draftParts";

export interface Letter {
  title: string;
  body: string;
  attachesLog: boolean;
}

const writeOnce = createOnce<{ found?: MailboxItem }>();

/** Brings a letter to the people behind the service once, also when an answer got lost and the app has ended since. */
export async function sendLetter(client: CompanionClient, userId: string | null, letter: Letter): Promise<void> {
  const { title, body, attachesLog } = letter;
  const draftKey = letterDraftKey(userId, "letter");
  const { request, known = [] } = await readDraftParts(draftKey);
  const ids = createRequestIds(request);
  const key = ids.idFor([title, body]);
  const isInDoubt = ids.remembered().content === request?.content;
  /** The letters that there were before this one was first sent: an earlier one may say the same. */
  let before = isInDoubt ? known : undefined;

  const latest = async () => {
    const { items } = await client.listMailboxItems({ filter: MailboxItemFilter.SENT_FEEDBACK, pageSize: 10 });
    return items.filter((sent) => sent.title === title);
  };
  async function find() {
    const sent = before && (await latest()).find(({ sourceId }) => !before?.includes(String(sourceId)));
    const { item } = sent ? await client.getMailboxItem({ kind: sent.kind, sourceId: sent.sourceId }) : {};
    return item?.body === body ? { found: item } : undefined;
  }
  async function send() {
    before ??= (await latest()).map(({ sourceId }) => String(sourceId));
    await keepDraftParts(draftKey, { request: ids.remembered(), known: before });
    const logAttachment = attachesLog ? takeLog() : undefined;
    await client.sendUserFeedback({ title, body, logAttachment }, { headers: { [KEY_HEADER]: key } });
    return {};
  }

  const { found } = await writeOnce({ content: [userId, title, body], send, find, isInDoubt });
  await dropDraftParts(draftKey);
  if (attachesLog && found && !found.logAttachment) {
    showFeedback({ kind: "info", text: t("inbox.sentWithoutLog") });
  }
}

/** What the app has logged since it was started, with the version that did. */
function takeLog() {
  const { appVersion, otaVersion } = getConnectionMetadata();
  const { content, sessionStartedAt, capturedAt, truncated } = installSessionLogs().snapshot();
  return {
    content,
    sessionStartedAt: BigInt(sessionStartedAt),
    capturedAt: BigInt(capturedAt),
    appVersion: appVersion || "unknown",
    otaVersion,
    platform: "android",
    truncated,
  };
}

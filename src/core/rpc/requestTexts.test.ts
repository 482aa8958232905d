import { ScalarType, type DescField, type DescMessage } from "@bufbuild/protobuf";
import { CompanionService } from "./gen/companion/v1/companion_pb";
import { requestContentTexts } from "./requestTexts";

/** What nobody words: ids, codes, choices, and what describes the device. */
const UNWORDED = [
  /(^id|Ids?|Key|Kind|Role|Type|Token|Code|Version|Price|Level|Option|Sha|Edition|At|Time|Zone)$/,
  /^(action|buildNumber|categories|chatBubbleSkin|choices|cursor|decision|deviceLabel|deviceModel|email|identifier)$/,
  /^(initializeCollections|kind|language|password|phone|platform|revision|role|seed|source|status|version)$/,
  /^retry(Image|Voice)Name$/,
];

/** Words that aren't the sender's, or that are checked in another way. */
const OTHERS_WORDS = [
  // What the app itself reports or draws with.
  /^(ReportUIStudioLogs|ReportDiagnosticLogResult|RenderPersonalityPoster|PrepareSkinStudio|SaveSkinPreview)\./,
  /^SendUserFeedback\.logAttachment\./,
  // What the server has had before.
  /\.(expectedText|expectedNotes\..*|work\.materials\..*)$/,
  /^GetRoleplayDraft\.prefix$/,
  // The source of a skin, and answers in a form of their own.
  /rojectJson$|^AnswerSkinQuestions\.answersJson$/,
  // The app names recordings itself.
  /^SendPhoneMessage\.voice\.fileName$/,
];

type Probe = { value: unknown; paths: string[] };

/** A request whose every text is its own path. */
function probe(message: DescMessage, path: string, within: string[] = []): Probe {
  const value: Record<string, unknown> = {};
  const paths: string[] = [];
  if (within.includes(message.typeName)) return { value, paths };
  for (const field of message.fields) {
    const inner = probeField(field, `${path}.${field.localName}`, [...within, message.typeName]);
    paths.push(...inner.paths);
    const group = field.oneof?.localName;
    // Of a group only one member can be there: each is tried under a name of its own.
    value[group ? `${group}:${field.localName}` : field.localName] = group
      ? { case: field.localName, value: inner.value }
      : inner.value;
  }
  return { value, paths };
}

function probeField(field: DescField, path: string, within: string[]): Probe {
  const { fieldKind, message, scalar } = field;
  const one =
    message !== undefined
      ? probe(message, path, within)
      : scalar === ScalarType.STRING
        ? { value: path, paths: [path] }
        : { value: undefined, paths: [] };
  if (fieldKind === "list") return { ...one, value: [one.value] };
  return fieldKind === "map" ? { ...one, value: { key: one.value } } : one;
}

test("whatever a user words in a request passes the content rules", () => {
  const unseen = CompanionService.methods.flatMap(({ name, input }) => {
    const { value, paths } = probe(input, name);
    const seen = requestContentTexts(name, value);
    const isWorded = (path: string) =>
      !UNWORDED.some((unworded) => unworded.test(path.split(".").at(-1)!)) &&
      !OTHERS_WORDS.some((words) => words.test(path));
    return paths.filter((path) => isWorded(path) && !seen.includes(path));
  });
  expect(unseen).toEqual([]);
});

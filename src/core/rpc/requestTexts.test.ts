import { ScalarType, type DescField, type DescMessage } from "@bufbuild/protobuf";
import { CompanionService } from "./gen/companion/v1/companion_pb";
import { requestContentTexts } from "./requestTexts";

/** Fields without words that the user wrote: ids, codes, choices, and descriptions of the device. */
const UNWORDED = [
  /(^id|Ids?|Key|Kind|Role|Type|Token|Code|Version|Price|Level|Option|Sha|Edition|At|Time|Zone)$/,
  /^(action|buildNumber|categories|chatBubbleSkin|choices|cursor|decision|deviceLabel|deviceModel|email|identifier)$/,
  /^(initializeCollections|kind|language|password|phone|platform|revision|role|seed|source|status|version)$/,
  /^retry(Image|Voice)Name$/,
];

/** Fields with words that aren't the sender's, or that are checked in another way. */
const OTHERS_WORDS = [
  // Requests in which the app itself reports something or asks for a drawing.
  /^(ReportUIStudioLogs|ReportDiagnosticLogResult|RenderPersonalityPoster|PrepareSkinStudio|SaveSkinPreview)\./,
  /^SendUserFeedback\.logAttachment\./,
  // Texts that the server already has.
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
    // Only one member of a one-of group can be set at a time, so each is tried under a name of its own.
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

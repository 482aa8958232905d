import type { PersonalityPosterLabels } from "@/core/rpc/gen/companion/v1/companion_pb";
import { type Color, mix } from "../../../pictures";
import { KEYS } from "../questionnaires/quiz";
import type { Assessment, Run } from "../state";
import { box, Canvas, ellipse } from "./canvas";
import { Column } from "./writing";

const PAPER: Color = [250, 247, 245];
const DUSK: Color = [232, 222, 238];
const INK: Color = [58, 46, 68];
const MUTED: Color = [112, 98, 122];
const WARM: Color = [182, 68, 48];
const LINE: Color = [201, 188, 208];
const [WIDTH, HEIGHT, MARGIN] = [900, 1200, 84];
const INNER = WIDTH - 2 * MARGIN;
const SCORE_SCALE = 18;

interface Wish {
  labels?: PersonalityPosterLabels;
  /** The one question to show; the whole result without one. */
  questionId: string;
  includeAnswer: boolean;
  /** The being's name; empty when the poster mustn't show it. */
  name: string;
}

/** A result as a picture to share. */
export function drawPoster(result: Assessment | Run, { labels, questionId, includeAnswer, name }: Wish): Buffer {
  const canvas = new Canvas(WIDTH, HEIGHT, (y) => mix(PAPER, DUSK, y));
  const top = new Column(canvas, MARGIN, INNER, 56);
  top.write([labels?.headerLabel, name].filter(Boolean).join(" · "), { size: 24, color: MUTED, spacing: 0.08 });

  const question = result.answers?.find((answer) => answer.questionId === questionId);
  if (question) drawQuestion(canvas, question, includeAnswer);
  else if ("roleName" in result) drawRole(canvas, result);
  else drawType(canvas, result as Assessment, labels, name);

  const foot = new Column(canvas, MARGIN, INNER, HEIGHT - 172);
  foot.rule(LINE).skip(12);
  foot.write(labels?.inviteLabel ?? "", { size: 30, color: INK, face: "serif" });
  foot.write([labels?.inviteHint, labels?.brandLine].filter(Boolean).join("  ·  "), { size: 21, color: MUTED });
  return canvas.toPng();
}

function drawRings(canvas: Canvas, x: number, y: number, size: number): void {
  for (let ring = 0; ring < 12; ring++) {
    const angle = (ring * Math.PI) / 12;
    const [rx, ry] = [size * 0.48, size];
    canvas.fill([ellipse(x, y, [rx, ry], angle), ellipse(x, y, [rx - 1.2, ry - 1.2], angle).reverse()], MUTED);
  }
  canvas.fill([ellipse(x, y, [7, 7])], WARM);
}

function drawType(canvas: Canvas, result: Assessment, labels: PersonalityPosterLabels | undefined, name: string): void {
  const { typeCode = "", dimensionScores = [], reaction = "", userTypeGuess = "" } = result;
  drawRings(canvas, WIDTH / 2, 246, 118);
  const column = new Column(canvas, MARGIN, INNER, 352);
  column.write(typeCode, { size: 148, color: INK, face: "serif", spacing: 0.06, align: "center" });
  column.skip(6).write(labels?.typeName ?? "", { size: 42, color: WARM, face: "serif", align: "center" });
  column.skip(2).write(labels?.typeTagline ?? "", { size: 27, color: MUTED, align: "center" });

  column.skip(34);
  for (const [pair, score] of dimensionScores.entries()) {
    const line = column.y + 24;
    const track = { x: MARGIN + 250, width: INNER - 250 };
    const label = labels?.preferenceLabels[pair] ?? "";
    new Column(canvas, MARGIN, 240, line - 29).write(label, { size: 26, color: INK });
    const isTie = score * 2 === SCORE_SCALE;
    const share = (track.width * score) / SCORE_SCALE;
    canvas.fill([box(track.x, line - 1, track.width, 2)], LINE);
    canvas.fill([box(track.x, line - 2, share, 4)], WARM);
    canvas.fill([ellipse(track.x + share, line, [9, 9])], WARM);
    if (isTie) {
      const { tieLabel = "" } = labels ?? {};
      new Column(canvas, track.x, track.width, line - 2).write(tieLabel, { size: 18, color: MUTED });
    }
    column.skip(52);
  }
  column.skip(14);
  // The title above the reaction contains the being's name, so it is left out together with the name.
  if (name) column.write(labels?.reactionTitle ?? "", { size: 21, color: MUTED });
  column.write(reaction, { size: 27, color: INK, face: "italic" });
  if (userTypeGuess) column.write(`${labels?.userGuessLabel ?? ""} ${userTypeGuess}`, { size: 21, color: MUTED });
}

function drawRole(canvas: Canvas, { roleName, roleLine, roleStrength, roleBlindSpot, reaction }: Run): void {
  drawRings(canvas, WIDTH / 2, 292, 146);
  new Column(canvas, MARGIN, INNER, 446)
    .write(roleName ?? "", { size: 96, color: INK, face: "serif", align: "center" })
    .skip(14)
    .write(roleLine ?? "", { size: 33, color: WARM, align: "center" })
    .skip(56)
    .write(roleStrength ?? "", { size: 32, color: INK })
    .skip(14)
    .write(roleBlindSpot ?? "", { size: 32, color: MUTED })
    .skip(44)
    .write(reaction ?? "", { size: 36, color: INK, face: "italic" });
}

type Question = NonNullable<Run["answers"]>[number];

function drawQuestion(canvas: Canvas, question: Question, includeAnswer: boolean): void {
  const { choiceKey, reason = "", optionTexts = [] } = question;
  const column = new Column(canvas, MARGIN, INNER, 176);
  column.write(question.question ?? "", { size: 64, color: INK, face: "serif" }).skip(52);
  for (const [place, text] of optionTexts.entries()) {
    const letter = KEYS[place]!;
    const color = includeAnswer && letter === choiceKey ? WARM : INK;
    column.rule(LINE).skip(16);
    new Column(canvas, MARGIN, 60, column.y).write(letter, { size: 37, color, face: "italic" });
    column.y = new Column(canvas, MARGIN + 64, INNER - 64, column.y).write(text, { size: 37, color }).y + 34;
  }
  if (includeAnswer) column.rule(LINE).skip(30).write(reason, { size: 37, color: INK, face: "italic" });
}

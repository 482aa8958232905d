/*
 * Keeps the skills of each being, which are three texts and an id, and serves the calls that list,
 * create, update and delete them. The calls reach the list through skillsOf, which first requires
 * the being and then hands out the stored array itself. Creating pushes onto that array and
 * updating edits its object in place, while deleting puts a filtered copy in its place.
 */
import { Code } from "@connectrpc/connect";
import type { BeingSkill } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../account";
import { keptWith, refusal, type Feature } from "../feature";
import { requireBeing } from "./beings";

type Skill = Pick<BeingSkill, "skillId" | "name" | "condition" | "instruction">;

const skillsByBeing = keptWith((_account: Account) => new Map<string, Skill[]>());

function skillsOf(account: Account, beingId: string): Skill[] {
  requireBeing(account, beingId);
  const all = skillsByBeing(account);
  if (!all.has(beingId)) all.set(beingId, []);
  return all.get(beingId)!;
}

/**
 * Refuses if one of the texts is blank once trimmed, but returns them with their spaces. Updating
 * checks before Object.assign runs, so a refused change leaves the old skill whole.
 */
function checked({ name, condition, instruction }: Omit<Skill, "skillId">) {
  if ([name, condition, instruction].some((text) => !text.trim())) throw refusal("");
  return { name, condition, instruction };
}

export const skills: Feature = {
  calls: {
    listBeingSkills: ({ beingId }, { account }) => ({ skills: skillsOf(account, beingId) }),
    createBeingSkill({ beingId, ...texts }, { server, account }) {
      const skill = { skillId: server.newId(), ...checked(texts) };
      skillsOf(account, beingId).push(skill);
      return { skill };
    },
    updateBeingSkill({ beingId, skillId, ...texts }, { account }) {
      const skill = skillsOf(account, beingId).find((known) => known.skillId === skillId);
      if (!skill) throw refusal("", Code.NotFound);
      return { skill: Object.assign(skill, checked(texts)) };
    },
    deleteBeingSkill({ beingId, skillId }, { account }) {
      const remaining = skillsOf(account, beingId).filter((skill) => skill.skillId !== skillId);
      skillsByBeing(account).set(beingId, remaining);
      return {};
    },
  },
};

import { act, fireEvent, screen } from "@testing-library/react-native";
import { changeLanguage } from "@/core/i18n";
import { changeServerData, keyOf } from "@/session/server/serverData";
import { initialSessionState, setSession } from "@/session/state";
import { openPage } from "@/ui/kit/openPage.testing";
import { BeingSkillList } from "./BeingSkillList";

beforeAll(() => changeLanguage("en"));
beforeEach(() => jest.spyOn(console, "info").mockImplementation(() => undefined));

test("a skill that is deleted elsewhere while it is edited keeps its texts", async () => {
  setSession({ ...initialSessionState, authPhase: "authenticated", userId: "1", accessToken: "token" });
  const answer = (...skills: object[]) => act(async () => changeServerData(keyOf("skills", "5"), () => skills));
  await openPage("/skills?skill=7", { skills: () => <BeingSkillList beingId="5" /> });
  await answer({ skillId: "7", name: "Bedtime", condition: "I can't sleep", instruction: "Tell a boring story" });
  await fireEvent.changeText(screen.getByLabelText("Name"), "Goodnight");
  await answer();
  expect(screen.getByLabelText("Name").props.value).toBe("Goodnight");
  expect(screen.getByText("I can't sleep")).toBeOnTheScreen();
});

import { buildCompanionRPCBaseURL } from "@/core/rpc/serverAddress";
import { serverClient } from "@/session/server/connection";
import { chatDefinition, runtimeOptions } from "@/slots/runtime";
import { uiRuntime } from "@/slots/seam";
import { clientCompiler, forDesigner } from "../compiler";
import { renderChatPreview } from "../previews/renderQueue";
import { getPreviewSizes, previewScenes, requiredPreviewScenes } from "../previews/scenes";
import { ClientStudio } from "./ClientStudio";
import { StudioConnection } from "./StudioConnection";

/** Lets a developer's studio work on the look that the whole app wears at the moment. Nothing of it is kept. */
const localStudio = new ClientStudio(uiRuntime, {
  surface: "chat",
  compiler: clientCompiler,
  compile: async (surface, project, lifetime) =>
    forDesigner(
      await clientCompiler.compileClientProject(
        { definition: chatDefinition, surface, project, capabilities: uiRuntime.capabilities },
        runtimeOptions.digest,
        lifetime,
      ),
    ),
  scenes: previewScenes,
  commitScenes: requiredPreviewScenes,
  previewSizes: getPreviewSizes,
  renderPreview: renderChatPreview,
  sendPreview: false,
});

export const studio = new StudioConnection(localStudio);

/** A path that the server gave, on the websocket of the same server. */
export function studioAddress(clientPath: string): string {
  if (!clientPath.startsWith("/")) throw new Error("UI_CONNECTION");
  return buildCompanionRPCBaseURL().replace(/^http/, "ws") + clientPath;
}

const hosted = { userId: "", accessToken: "", generation: 0, path: "", isPaused: false };

const leaveHosted = () => {
  hosted.path = "";
  studio.disconnect();
};

/** Says who is signed in. A renewed token changes nothing about the connection. */
export function setHostedStudioSession(userId: string, accessToken: string): void {
  if (userId === hosted.userId && accessToken === hosted.accessToken) return;
  const isOther = userId !== hosted.userId;
  if (isOther) hosted.isPaused = false;
  if (isOther || !accessToken) leaveHosted();
  Object.assign(hosted, { userId, accessToken });
  hosted.generation++;
}

/** Leaves the hosted studio until the user asks for it again, or another user signs in. */
export function pauseHostedStudio(): void {
  hosted.isPaused = true;
  hosted.generation++;
  leaveHosted();
}

/** Pairs with the studio that the server hosts for the account; gives whether there is one. */
export async function refreshHostedStudio(resume = false): Promise<boolean> {
  if (resume) hosted.isPaused = false;
  const { accessToken } = hosted;
  if (!accessToken || hosted.isPaused) return false;
  const generation = ++hosted.generation;
  const { clientPath, pairingToken } = await serverClient().getUIStudioConnection({}, { timeoutMs: 10_000 });
  if (generation !== hosted.generation || accessToken !== hosted.accessToken || hosted.isPaused) return false;
  if (!clientPath) {
    if (hosted.path) leaveHosted();
    return false;
  }
  const { phase } = studio.getSnapshot();
  if (clientPath === hosted.path && (phase === "connected" || phase === "connecting")) return true;
  const address = studioAddress(clientPath);
  hosted.path = clientPath;
  studio.connect(address, pairingToken);
  return true;
}

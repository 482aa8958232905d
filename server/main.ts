import { addDemoAccount, demoSignIn } from "./demo";
import { neighbourSignIn } from "./demo/neighbours";
import { startServer } from ".";

async function main(): Promise<void> {
  const port = Number(process.env.PORT ?? process.argv[2] ?? 8191);
  // A device that knows an earlier run must take this one's account for another, or it would keep the old records.
  const server = await startServer({ port, firstId: Date.now(), print: console.log });
  addDemoAccount(server.control);
  server.control.welcomeNewcomers();
  await server.control.publishPresets();
  console.log(`The local server answers at ${server.url}`);
  console.log(`Sign in with ${demoSignIn.email} and the password ${demoSignIn.password}`);
  console.log(`From the other side: ${neighbourSignIn.email}, with the same password`);
  console.log(`A terminal waits to be paired with a being. Its code: ${server.control.offerTerminal()}`);
}

void main();

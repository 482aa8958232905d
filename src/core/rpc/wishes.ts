import { create, equals, type DescMessage, type DescMethodUnary, type MessageInitShape } from "@bufbuild/protobuf";
import { randomUUID } from "@/platform/crypto";

/**
 * What a form wants of the server and nobody has answered yet. The same wish goes out under the same key, by which the
 * server knows a second try. Another content is another wish: the older key would bring the older answer.
 */
export function createWishes() {
  const open = new Map<string, { request: object; key: string }>();
  return {
    keyFor<Input extends DescMessage>(method: DescMethodUnary<Input>, given: MessageInitShape<Input>): string {
      const request = create(method.input, given);
      const known = open.get(method.name);
      if (known && equals(method.input, known.request as typeof request, request)) return known.key;
      const key = randomUUID();
      open.set(method.name, { request, key });
      return key;
    },
    answered: ({ name }: DescMethodUnary) => void open.delete(name),
  };
}

export type Wishes = ReturnType<typeof createWishes>;

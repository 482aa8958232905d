type Listener = (...values: unknown[]) => void;

export class EventEmitter {
  readonly #listeners = new Map<string, Set<Listener>>();
  addListener(event: string, listener: Listener) {
    const listeners = this.#listeners.get(event) ?? new Set();
    this.#listeners.set(event, listeners.add(listener));
    return { remove: () => void listeners.delete(listener) };
  }
  emit(event: string, ...values: unknown[]) {
    for (const listener of this.#listeners.get(event) ?? []) listener(...values);
  }
  removeAllListeners(event: string) {
    this.#listeners.delete(event);
  }
}

export class SharedObject extends EventEmitter {
  release() {}
}

export class SharedRef extends SharedObject {}

export class NativeModule extends EventEmitter {}

export interface Deferred<Value> {
  promise: Promise<Value>
  resolve: (value: Value | PromiseLike<Value>) => void
  reject: (error: unknown) => void
}

export function deferred<Value>(): Deferred<Value> {
  let settle!: Pick<Deferred<Value>, 'resolve' | 'reject'>
  const promise = new Promise<Value>((resolve, reject) => {
    settle = { resolve, reject }
  })
  // it may be settled after everybody has stopped waiting
  promise.catch(() => {})
  return { promise, ...settle }
}

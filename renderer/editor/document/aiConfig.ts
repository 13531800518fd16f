/*
 * Collects settings through chained calls, which change the one object that `build` hands out.
 */
import type { AIConfig } from '../records'

/** Puts together how the assistant is reached from the document. */
export class AIConfigBuilder {
  private readonly config: AIConfig = { enabled: false, enableShortcuts: false, rewrite: { enabled: false } }

  enable(shortcuts = true): this {
    Object.assign(this.config, { enabled: true, enableShortcuts: shortcuts })
    return this
  }

  withRewrite(rewrite: Partial<AIConfig['rewrite']>): this {
    // Merged, not replaced: fields that the call leaves out keep their values.
    this.config.rewrite = { ...this.config.rewrite, ...rewrite }
    return this
  }

  withPrompts(prompts: unknown): this {
    this.config.prompts = prompts
    return this
  }

  build(): AIConfig {
    // This is no copy, so a later call on the builder changes it too.
    return this.config
  }
}

export const createAIConfigBuilder = (): AIConfigBuilder => new AIConfigBuilder()

/** No assistant beside the document. */
export const DEFAULT_AI_CONFIG: AIConfig = createAIConfigBuilder().build()

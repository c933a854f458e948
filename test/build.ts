import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  export interface ProvidedContext {
    dist: string
  }
}

/** Builds the app once for all files of a project; DEV_SERVER=1 tests it on the development server instead. */
export default async function setup(project: TestProject) {
  const dist = await mkdtemp(join(tmpdir(), 'app-'))
  project.provide('dist', dist)
  if (!process.env.DEV_SERVER) {
    const { NODE_ENV } = process.env
    process.env.NODE_ENV = 'production' // else the build takes that of the test run, and holds Vue's warnings
    await build({ build: { outDir: dist, emptyOutDir: true }, logLevel: 'warn' })
    // small pages on the same host, at /fixture/
    const fixture = { root: 'test/fixture', base: '/fixture/', publicDir: false } as const
    await build({
      ...fixture,
      configFile: 'vite.config.ts',
      build: { outDir: join(dist, 'fixture'), emptyOutDir: true },
      logLevel: 'warn',
    })
    process.env.NODE_ENV = NODE_ENV
  }
  return () => rm(dist, { recursive: true })
}

import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config.ts'

// dates are local time everywhere: the tests fix the zone of the users
const env = { TZ: 'Asia/Shanghai' }

const speed = 'test/speed.e2e.ts'
const journeys = {
  env,
  environment: 'node',
  globalSetup: 'test/build.ts',
  // whatever never comes ends a test long before; the longest take a minute, and several on a busy machine
  testTimeout: 300_000,
  expect: { poll: { timeout: 10_000 } },
}

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      projects: [
        {
          extends: true,
          test: {
            name: 'unit',
            env,
            // a file that needs a window begins with "// @vitest-environment happy-dom": making one takes longer than
            // most tests
            environment: 'node',
            include: ['{src,server}/**/*.test.ts'],
            testTimeout: 30_000,
          },
        },
        {
          extends: true,
          test: {
            ...journeys,
            name: 'journeys',
            include: ['test/**/*.e2e.ts'],
            exclude: [speed],
            // after the unit tests, and on half of the cores: each file runs a server and a browser with several phones
            sequence: { groupOrder: 1 },
            maxWorkers: '50%',
          },
        },
        {
          extends: true,
          // alone: beside others a core does half as much in the same time
          test: { ...journeys, name: 'speed', include: [speed], sequence: { groupOrder: 2 } },
        },
      ],
    },
  }),
)

import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config.ts'

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      environment: 'happy-dom',
      include: ['{src,server}/**/*.test.ts', 'test/**/*.e2e.ts'],
      // dates are local time everywhere: the tests fix the zone of the users
      env: { TZ: 'Asia/Shanghai' },
    },
  }),
)

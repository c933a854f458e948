import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { legalPages } from './scripts/legalPages.ts'
import { standIn } from './server/plugin.ts'

export default defineConfig({
  plugins: [vue(), standIn(), legalPages()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
})

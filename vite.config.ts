import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { legalPages } from './scripts/legalPages.ts'
import { startPage } from './scripts/startPage.ts'
import { standIn } from './server/plugin.ts'

/** Over a phone's network few larger files come sooner than many small ones. The first group that fits counts. */
const groups = [
  // by itself: newer browsers don't load it
  { name: 'polyfills', test: /polyfills\.ts$/ },
  { name: 'start', tags: ['$initial' as const] },
  // the first page, with all that it needs
  { name: 'home', test: /pages\/work\/work\.vue/ },
  { name: 'many', minShareCount: 20 },
  { name: 'some', minShareCount: 6 },
]

export default defineConfig({
  plugins: [vue(), standIn(), legalPages(), startPage()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  build: {
    // the system web views of phones that nobody updates
    target: ['chrome88', 'ios14.5'],
    rolldownOptions: { output: { codeSplitting: { groups } } },
  },
})

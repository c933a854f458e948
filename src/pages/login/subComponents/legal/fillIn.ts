import type { Settings } from '@/settings'

/** Puts settings where a text has their names in braces: "{operatorName}". */
export const fillIn = (text: string, values: Partial<Settings>) =>
  text.replace(
    /\{(\w+)\}/g,
    (_, name: keyof Settings) => `<span data-setting="${name}">${escape(values[name] ?? '')}</span>`,
  )

const escape = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)

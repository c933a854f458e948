import { id, type Row } from './state'

/**
 * Dictionaries by name: their entries as texts, or with an id that pages know as [id, text]. An entry without
 * one has the id `id(dictionary, text)`. `root` is the id by which some pages ask for a dictionary.
 */
export type Dictionaries = Record<string, Entry[] | { root: string; entries: Entry[] }>
type Entry = string | [id: string, nick: string]

const registry = new Map<string, { root: string; entries: Row[] }>()

export function registerDictionaries(dictionaries: Dictionaries) {
  for (const [name, dictionary] of Object.entries(dictionaries)) {
    const { root, entries } = Array.isArray(dictionary) ? { root: id(name), entries: dictionary } : dictionary
    registry.set(name, {
      root,
      entries: entries.map((entry, i) => {
        const [F_Id, nick] = typeof entry === 'string' ? [id(name, entry), entry] : entry
        const Dictionary_Name = String(i + 1).padStart(2, '0')
        return {
          F_Id,
          Dictionary_Name,
          Dictionary_Nick: nick,
          Dictionary_Tip: `${Dictionary_Name} ${nick}`,
          Dictionary_Root: root,
        }
      }),
    })
  }
}

/** The entries of a dictionary, asked for by its name or by the id of its root. */
export const dictionary = (nameOrRoot: unknown): Row[] =>
  registry.get(String(nameOrRoot))?.entries ??
  [...registry.values()].find(({ root }) => root.toUpperCase() === String(nameOrRoot).toUpperCase())
    ?.entries ??
  []

/** The id of an entry by its text. */
export const entryId = (name: string, nick: string): string =>
  dictionary(name).find((entry) => entry.Dictionary_Nick === nick)?.F_Id ?? ''
